/*
 * Runs a lobby of fights in pairs: the player's fight takes place in Main(), the others in side
 * battles that are kept in _battles and reused from round to round. BeginFight makes the first
 * random pairs. After that StopEachRoundOfBattle settles a round and, if the pairs can change,
 * starts ChangeRoundAnim, which draws new ones while the opponent's half is out of view and then
 * sets out his heroes. _usedBattles counts the side battles handed out, and DropSideBattles must
 * set it back before StartFight deals them out again.
 */
#include "battle/flow/AutoBattleManager.h"

#include "battle/board/HeroOperateSystem.h"
#include "battle/board/MapSystem.h"
#include "battle/board/Mapconfig.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/flow/AutoChessBattle.h"
#include "battle/flow/LobbyPairing.h"
#include "battle/flow/MainBattle.h"
#include "engine/core/Errors.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Wait.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr int knockOutEffect = 173;
// The waits of a change of opponents, in their order.
constexpr double castOffMs = 300, leavingMs = 1500, arrivingMs = 1000, boardingMs = 500;

engine::Task<> Wait(double ms) { co_await engine::Delay(ms, TokenOf(CancelTokenType::Battlefield)); }

}   // namespace

AutoBattleManager::AutoBattleManager() : BattleManager(CombatType::AutoChess) {}

AutoBattleManager::~AutoBattleManager() = default;

void AutoBattleManager::Tick() {
    BattleManager::Tick();
    if (IsFinished()) DropSideBattles();
    for (const auto& battle : Battles()) battle->Tick();
}

void AutoBattleManager::Dispose() {
    // Goes through _battles itself, so side battles that are not in use now are disposed of as
    // well.
    for (const auto& battle : _battles) battle->Renew();
    BattleManager::Dispose();
    for (const auto& battle : _battles) battle->OnDispose();
}

BaseBattle* AutoBattleManager::GetBattle(int insID) const {
    if (BaseBattle* shown = BattleManager::GetBattle(insID)) return shown;
    for (const auto& battle : Battles())
        if (battle->HasSide(insID)) return battle.get();
    return nullptr;
}

void AutoBattleManager::StartEachRoundOfBattle(bool isFirst) {
    RefreshMainChessShow(isFirst ? LobbyMoment::Start : LobbyMoment::TurnStart);
}

bool AutoBattleManager::StopEachRoundOfBattle() {
    // Counted before the round is settled, because settling it can knock opponents out.
    const size_t aliveBefore = GetLiveOpponents().size();
    for (const auto& battle : Battles()) battle->EachRoundOfBattleEnd();
    Main()->EachRoundOfBattleEnd();
    ChessShowChange(false, -1);   // the hearts drop now; the standings move later

    // True means that no further round can be paired: the player is out or has no opponent left.
    if (!PlayerData.State() || GetLiveOpponents().empty()) return true;
    // One opponent before and still one now is the same one, so the pair stays and the change of
    // opponents is skipped.
    if (aliveBefore == 1)
        RefreshMainChessShow(LobbyMoment::TurnEnd);
    else
        Spawn(*this, ChangeRoundAnim());
    return false;
}

void AutoBattleManager::AIDead(int insID) {
    _aiDeadFirst = GetOpponentDataByInsID(insID);
    SkillSelection().PlayerFail(insID);
    // The rank comes from those still alive: with three opponents and the player left, the fallen
    // one gets 3 + 1 + 1 = 5.
    _aiDeadFirst->BattleRank = int(GetLiveOpponents().size()) + int(PlayerData.State()) + 1;
}

void AutoBattleManager::ChessShowChange(bool isRoundEnd, int insID) {
    Display().RefreshChessView(_allCombatants, Main()->TopPlayerDataInsID, PlayerData.InsID, isRoundEnd);
    BattleManager::ChessShowChange(isRoundEnd, insID);
}

int AutoBattleManager::GetPlayerIndexWithInsID(int insId) const {
    // The position follows the order of the last RefreshMainChessShow, so it holds only until the
    // next one.
    const auto found =
        std::ranges::find(_allCombatants, insId, [](const LobbyEntry& entry) { return entry.Player->InsID; });
    return found == _allCombatants.end() ? -1 : int(found - _allCombatants.begin());
}

void AutoBattleManager::BeginFight() {
    OrganizeBattleFirst();
    BattleManager::BeginFight();
    StartEachRoundOfBattle(true);
    Display().SetEnemyUpLvInfoShow(true);
    InitCaptainEntitys();
}

std::vector<Opponent*> AutoBattleManager::GetLiveOpponents() {
    std::vector<Opponent*> alive = Opponents.GetOpponents();
    std::erase_if(alive, [](const Opponent* opponent) { return !opponent->State(); });
    return alive;
}

void AutoBattleManager::OrganizeBattleFirst() {
    std::vector<Opponent*> waiting = Opponents.GetOpponents();
    engine::SharedRandom().Shuffle(waiting);
    // Needs at least one opponent, since front() of an empty list is undefined.
    StartFight(PlayerData, *waiting.front(), false);
    size_t next = 1;
    // Of six opponents, counted from 0, number 0 meets the player, then come (1, 2) and (3, 4),
    // and number 5 is left over. Seven leave nobody.
    for (; next + 1 < waiting.size(); next += 2) StartFight(*waiting[next], *waiting[next + 1], false);
    // The others get their silver from their first battle.
    if (next < waiting.size()) GetPlayerEntityByInsID(waiting[next]->InsID)->SetLevelStartSilverCoin();
}

// The number of fights never grows during a game, so there is always a side battle to reuse.
void AutoBattleManager::OrganizeBattle() {
    Entities().ReleaseAllMonster();
    DropSideBattles();
    std::vector<Opponent*> pool = GetLiveOpponents();
    if (!PlayerData.State() || pool.empty()) return;
    // An even number of opponents plus the player is odd, so the one reported dead last fills the
    // gap: four alive and one dead make three fights with the player.
    if (pool.size() % 2 == 0 && _aiDeadFirst) pool.push_back(_aiDeadFirst);
    for (const LobbyPair& pair : DrawLobbyPairs(PlayerData, pool)) StartFight(*pair.First, *pair.Second, true);
}

void AutoBattleManager::StartFight(Opponent& first, Opponent& second, bool setCaptain) {
    first.InsertMatchInsID(0, second.InsID);
    second.InsertMatchInsID(0, first.InsID);
    // Addresses are compared, so PlayerData itself has to be passed, not a copy. The player's own
    // fight goes to Main() with him at the bottom, whichever place he had in the pair.
    if (&first == &PlayerData) return SetSides(*Main(), first.InsID, second.InsID, setCaptain);
    if (&second == &PlayerData) return SetSides(*Main(), second.InsID, first.InsID, setCaptain);

    // Battles from earlier rounds are used first; a new one is made only when all are taken.
    if (_usedBattles == _battles.size()) _battles.push_back(std::make_unique<AutoChessBattle>(*this));
    AutoChessBattle& battle = *_battles[_usedBattles++];
    const bool isSwapped = CommRandom.Range(0, 2) == 1;
    SetSides(battle, (isSwapped ? second : first).InsID, (isSwapped ? first : second).InsID, setCaptain);
    battle.CreateBattle();
}

void AutoBattleManager::SetSides(TwoSidedBattle& battle, int bottomInsID, int topInsID, bool setCaptain) {
    // The bottom side gets the Player camp even when two opponents fight each other, so a camp
    // names a side of the board, not the player himself.
    battle.SetOpponentEntity(bottomInsID, topInsID, setCaptain);
    Entities().SetHerosCamp(battle, bottomInsID, ECamp::Player);
    Entities().SetHerosCamp(battle, topInsID, ECamp::Opponent);
}

// All boards are emptied before the sides are paired again, so that no hero stands on two.
void AutoBattleManager::DropSideBattles() {
    for (const auto& battle : Battles()) battle->DestoryBattle();
    _usedBattles = 0;
}

// The opponent's half of the map moves off the screen and comes back with the next opponent.
engine::Task<> AutoBattleManager::ChangeRoundAnim() {
    Mapconfig* map = Main()->GetSystem<MapSystem>()->MapConfig();
    SetChangingOpponent(true);
    Main()->ClearOpponentObjects(ECamp::Opponent);
    ShowEnemyCaptain(false);
    // Asked before the new pairing below, while GetOpponentData() still gives the opponent who is
    // leaving.
    if (!GetOpponentData()->State())
        EffectManager::Ins()->ShowEffect(knockOutEffect, map->GetEnemyTreasure()->Position());
    Display().SetEnemyUpLvInfoShow(false);

    co_await Wait(castOffMs);
    map->PlayChangeRound(Mapconfig::EnemyLeaves);
    co_await Wait(leavingMs);
    // Runs 1.8 seconds in (300 + 1500 ms), when the opponent's half has left. The steps below must
    // run even if it fails, since SetChangingOpponent(false) gives the board back.
    engine::CallGuarded("the pairing of a lobby", [this] { OrganizeBattle(); });
    Main()->GetSystem<MapSystem>()->InitSentinelTile(ECamp::Opponent);
    RefreshMainChessShow(LobbyMoment::TurnEnd);
    map->PlayChangeRound(Mapconfig::EnemyArrives);
    co_await Wait(arrivingMs);
    Display().SetEnemyUpLvInfoShow(true);
    RefreshCaptainSkill();
    co_await Wait(boardingMs);

    // Nothing is awaited from here to the end, so the board isn't left open for a frame while the
    // new opponent's cells still look free.
    SetChangingOpponent(false);
    OrganizeTheBattlefield();
    ShowEnemyCaptain(true);
}

void AutoBattleManager::OrganizeTheBattlefield() {
    const std::vector<HeroEntity*> heroes = Entities().GetHeros(Main()->TopPlayerDataInsID).Values();
    Main()->OrganizeTheBattlefield(heroes, ECamp::Opponent, true);
    SkillConditionLogic::Ins().OnCrewComplete(Main()->TopPlayerDataInsID);
    for (HeroEntity* hero : heroes) {
        hero->AnimatorComponent->UpdateAnimatorDir();
        if (const BattleBlock* block = hero->GetBlock()) ShowBlockEffect(*block, BoardEffect::Summon);
    }
}

// While the opponent's heroes are off the board their cells look free, so nobody may be placed there.
void AutoBattleManager::SetChangingOpponent(bool isChanging) {
    _isChangingOpponent = isChanging;
    HeroOperateSystem& operations = *Main()->GetSystem<HeroOperateSystem>();
    // Operations under way are finished before the flag goes up; when the opponent is back there
    // are none to finish.
    if (isChanging) operations.FinishOperations();
    operations.IsOpponentAway = isChanging;
    Main()->EnableAI(!isChanging);
}

void AutoBattleManager::ShowEnemyCaptain(bool isShow) {
    if (CaptainEntity* captain = Main()->GetCaptainEntity(ECamp::Opponent)) captain->SetShow(isShow);
}

void AutoBattleManager::RefreshMainChessShow(LobbyMoment moment) {
    _allCombatants = {{0, &PlayerData}};
    for (const Opponent* opponent : Opponents.GetOpponents())
        _allCombatants.push_back({int(_allCombatants.size()), opponent});
    // The list begins with the player, so the stable sort by falling HP puts him ahead of an
    // opponent with equal HP: the player at 40 and opponents at 60 and 40 give 60, player, 40. At
    // the start of the game the list stays unsorted.
    if (moment != LobbyMoment::Start)
        engine::StableSortBy(_allCombatants, [](const LobbyEntry& entry) { return -entry.Player->HP; });
    ChessShowChange(moment == LobbyMoment::TurnEnd, -1);
}

}   // namespace game::battle
