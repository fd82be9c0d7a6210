/*
 * Builds, starts, ticks and tears down a battle together with its combatants, entities, cards and
 * bullets. InitBattle makes the shared parts, and CreateBattle then makes the battle object and
 * ties the two sides to it. The fight begins once both OnLoadComplete and StartGame have been
 * called, in either order. A derived manager changes the course through InitOpponents and
 * BeginFight.
 */
#include "battle/flow/BattleManager.h"

#include "battle/board/MapSystem.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/bullet/ShootManager.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/TableDraws.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/flow/MainBattle.h"
#include "battle/skill/SkillComponent.h"
#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "framework/define/GameConfig.h"
#include "framework/log/Debugger.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/HatchCfg.h"

namespace game::battle {
namespace {

constexpr int guideBossId = 4010010;

template <class Row>
int IdOf(const Row* row) {
    // Without a row the id is 0.
    return row ? row->ID : 0;
}

}   // namespace

BattleManager::BattleManager(CombatType type) : BattleContext(type) {}

BattleManager::~BattleManager() = default;

void BattleManager::InitBattle() {
    BattleHooks::Ins().IsGuideMix = false;   // the last battle may have been left before that merge
    PlayerData.InsID = LocalPlayerInsID;
    // Virtual, so a derived manager fills the opponents its own way. CreateBattle later takes the
    // main opponent from here.
    InitOpponents();
    InitPlayerData();
    _entityManager = std::make_unique<EntityManager>(*this);
    // The context works through plain pointers such as this one; the unique_ptr members of this
    // class keep the ownership.
    _entities = _entityManager.get();
    _skillSelection = std::make_unique<SkillSelectionManager>(*this);
    _cards = _skillSelection.get();
    _shootManager = std::make_unique<ShootManager>();
    _shooter = _shootManager.get();
    if (Type == CombatType::Main) InitBoss();
}

void BattleManager::CreateBattle(const engine::Args& args) {
    // No battle object exists after this return, which is why Tick, Dispose and
    // RefreshCaptainSkill check _battle first.
    if (args.empty()) return Debugger::LogError(LogKey::LE, "战斗类型为空");
    _mainBattle = std::make_unique<MainBattle>(*this);
    _battle = _mainBattle.get();
    // Both ids are in place before the entities and the battle's own set-up are given the battle.
    _battle->TopPlayerDataInsID = Opponents.MainOpponent().InsID;
    _battle->BottomPlayerDataInsID = PlayerData.InsID;
    _entities->InitPlayerEntitys(*_battle);
    _mainBattle->CreateBattle(args);
}

void BattleManager::OnLoadComplete() {
    _isLoaded = true;
    if (_isStartWanted) StartGame();
}

void BattleManager::StartGame() {
    // Remembers a start that comes before loading is done, so that OnLoadComplete can repeat the
    // call. Once the battle has left the state Init, a further call does nothing.
    _isStartWanted = true;
    if (_isLoaded && GetBattleState() == EBattleState::Init) BeginFight();
}

void BattleManager::Tick() {
    if (_battle) _battle->Tick();
}

void BattleManager::Dispose() {
    Renew();
    // The casts end first, and the systems last: entities that are being disposed of may still look at the board.
    if (_battle) _battle->Renew();
    ClearBullets();
    if (_entities) _entities->Dispose();
    if (_battle) _battle->OnDispose();
}

PlayerEntity* BattleManager::GetPlayerEntityByInsID(int insID) const {
    return _entities->GetPlayerEntityByInsID(insID);
}

std::unique_ptr<SkillHolder> BattleManager::MakeSkillHolder() const { return std::make_unique<SkillComponent>(); }

void BattleManager::ClearBullets() {
    if (_shootManager) _shootManager->Clear();
}

void BattleManager::RefreshCaptainSkill() {
    if (!_battle) return;
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        CaptainEntity* captain = _battle->GetCaptainEntity(camp);
        // A side without a captain passes null to the display.
        Display().InitCaptainSkillInfo(camp, captain);
        Display().UpdateCaptainSkillCD(camp, captain);
    }
}

// Refreshes both sides whichever one changed; the last argument marks the side that insID belongs
// to. A side with no entity shows level 1.
void BattleManager::ChessShowChange(bool /*isRoundEnd*/, int insID) {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        const PlayerEntity* side = _battle->GetPlayerEntity(camp);
        Display().SetCaptainLevel(side ? side->CaptainLevel : 1, camp, insID == _battle->GetInsID(camp));
    }
}

void BattleManager::PauseBattle() { _entities->OnPauseBattle(); }

void BattleManager::UnPauseBattle() { _entities->OnUnPauseBattle(); }

void BattleManager::ExitBattle() {
    if (!IsFinished()) _battle->EndBattle(EBattleState::End);
}

void BattleManager::BeginFight() {
    _battle->BeginBattle();
    LocalDataManager::Ins().SetEnabled(false);
    // Auto-chess gets no captains here, so its manager has to create them in its own BeginFight.
    if (Type != CombatType::AutoChess) InitCaptainEntitys();
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) _battle->GetSystem<MapSystem>()->InitSentinelTile(camp);
}

// A side whose line-up has no captain fights without one.
void BattleManager::InitCaptainEntitys() {
    const auto createCaptain = [this](int insID) {
        auto* battle = static_cast<TwoSidedBattle*>(GetBattle(insID));
        // Only the bottom side of a battle is the Player camp. Everyone else is Opponent, also a
        // combatant without a battle.
        const ECamp camp = battle && insID == battle->BottomPlayerDataInsID ? ECamp::Player : ECamp::Opponent;
        // An auto-chess opponent who sits out the first turn has no battle yet.
        const LineUp captains =
            battle ? battle->GetHeroPool(camp, HeroCamp::Captain) : GetHeroData(insID, HeroCamp::Captain);
        // Only the first captain of the line-up is used. A combatant without a battle gets his
        // captain created in the on-screen one.
        if (!captains.empty()) _entities->CreateCaptain(battle ? *battle : *_battle, captains.front(), camp, insID);
    };
    for (int insID : _entities->Opponents.Keys()) createCaptain(insID);
    createCaptain(PlayerData.InsID);

    // Runs after all captains exist, and only for the two who stand in the on-screen battle.
    for (ECamp camp : {ECamp::Opponent, ECamp::Player})
        if (CaptainEntity* captain = _battle->GetCaptainEntity(camp)) captain->SetBattle(*_battle, true);
    RefreshCaptainSkill();
}

void BattleManager::InitPlayerData() {
    const Friend& self = MatchDataManager::Ins().GetSelfData().Data;
    const bool isMain = Type == CombatType::Main;
    PlayerData.HP = PlayerData.MaxHP = OpponentManager::StartHp();
    PlayerData.Icon = self.Avatar;
    PlayerData.Uname = self.Nickname.value_or("");
    PlayerData.Frame = self.AvatarFrame;
    // The cups are set before the rank, which is looked up from them. Main battles and auto-chess
    // count cups separately.
    PlayerData.Cup = isMain ? self.Cup : self.AutoChessCup;
    PlayerData.Rank =
        isMain ? IdOf(RankTool::GetMainRank(PlayerData.Cup)) : IdOf(RankTool::GetAutoChessRank(PlayerData.Cup));
    PlayerData.Cp = self.Cp;
    PlayerData.Area = GetData<ChessData>().CurArenaId;
    PlayerData.DressHeros = OpponentManager::CopyKnownHeros(self.DressHeros);
    // Needs both the heroes and the rank, so it comes last. Main battles leave the hero levels as
    // they are.
    if (!isMain) OpponentManager::SetDressHerosLv(PlayerData.DressHeros, PlayerData.Rank);
}

void BattleManager::InitBoss() {
    const PlayerDB& player = GetData<PlayerDB>();
    // The count includes this battle: the first one has no boss.
    if (player.ChallengeTimes == 1) return;

    std::vector<int> boss = {guideBossId};
    // The fixed boss stays only while CheckSystemGuide holds and the boss guide is not complete.
    // Otherwise one is drawn from the list of the player's rank.
    if (!BattleHooks::Ins().CheckSystemGuide() ||
        PlayerManager::Ins().CheckGuideComplete(GameConfig::Guide::BossGuideId))
        boss = DrawIds(RankTool::GetMainRank(player.CupNum)->RandomBoss, 1);
    if (boss.empty()) return;
    // One boss serves the whole battle. Rows with a power-up of 0, 1 and 3 give two entries, both
    // with the same boss but each with its own factor.
    for (const HatchCfg& turn : AllRows<HatchCfg>())
        if (turn.BossHealthPowerUp >= 1) BossID.push_back({turn.ID, boss.front(), turn.BossHealthPowerUp});
}

}   // namespace game::battle
