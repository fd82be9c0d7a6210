/*
 * Runs a computer-led side: its pool of heroes, their attributes, its summons and its spending on
 * the captain. BuildPool picks the heroes and then works out their attributes, which are stored in
 * the opponent's record under each hero's Uid and looked up there later. OnBeginBattle draws the
 * share of silver that the side will put into its captain; UpdateCaptainRate then shifts it by
 * wins and losses, and CheckUpgradeCaptain weighs it against the price.
 */
#include "battle/board/OpponentSystem.h"

#include "battle/board/AutoOpponentSystem.h"
#include "battle/board/HeroOperateSystem.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/PeripheryAttrTool.h"
#include "data/DataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/GlobalCfg.h"
#include "tables/HeroCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

using HeroPtr = std::shared_ptr<HeroData>;

constexpr int crewSize = 4;   // pirates, and as many sea monsters
// A side with so few hearts left spends at most this share on its captain.
constexpr int fewHearts = 2;
constexpr float cautiousRate = 0.4f;

LineUp OfCampType(LineUp heroes, int campType) {
    std::erase_if(heroes,
                  [&](const HeroPtr& hero) { return hero->CampType() != campType || hero->Config()->IsShow != 1; });
    return heroes;
}

// Builds new heroes from the id and level alone, so later changes to them don't reach the match
// data. Empty if there is no match.
LineUp InitServerAI() {
    LineUp heroes;
    if (const OpponentMatchData* match = MatchDataManager::Ins().OpponentData())
        for (const HeroPtr& hero : OpponentManager::CopyKnownHeros(match->dress_heros))
            heroes.push_back(std::make_shared<HeroData>(hero->Cid, hero->Lv));
    return heroes;
}

AttributeValues ValuesOf(const AttributeComponent& component) {
    AttributeValues values;
    for (const AttributeValue& value : component.AttrSet.Attrs()) values.Set(int(value.Name()), value.CurValue());
    return values;
}

}   // namespace

OpponentSystem* OpponentSystem::Of(const BaseBattle& battle, ECamp camp) {
    return camp == ECamp::Player ? battle.GetSystem<AutoPlayerSystem>() : battle.GetSystem<OpponentSystem>();
}

void OpponentSystem::OnInit() {
    BuildPool();
    // Keeps the list as it was first built: ReplaceInPool and later rebuilds change _herosPool
    // only. The two lists share their hero objects.
    _matchedHeros = _herosPool;
}

void OpponentSystem::OnBeginBattle() {
    const CfgArray<int> range = RankTool::GetCurOpponentRank(Battle->GetCups(_camp))->LevelUp;
    // The table holds ten-thousandths: a range of 3000 to 6000 gives a rate between 0.3 and 0.6.
    _captainUpgradeRate = engine::SharedRandom().Range(float(range[0]) / 10000.f, float(range[1]) / 10000.f);
    LogRate("---AI船长升级初始概率: ");
}

const LineUp& OpponentSystem::GetAllHeros() {
    // In auto-chess each call rebuilds the pool and its attributes, so iterators into the returned
    // list don't outlive the next call, nor do those of methods that go through here.
    if (Battle->Context.Type == CombatType::AutoChess) BuildPool();
    return _herosPool;
}

LineUp OpponentSystem::GetHeros(int campType) { return OfCampType(GetAllHeros(), campType); }

HeroPtr OpponentSystem::GetHeroData(int cid) {
    const LineUp& pool = GetAllHeros();
    const auto found = std::ranges::find(pool, cid, &HeroData::Cid);
    return found == pool.end() ? nullptr : *found;
}

void OpponentSystem::ReplaceInPool(const HeroPtr& leaving, const HeroPtr& arriving) {
    std::ranges::replace(_herosPool, leaving, arriving);
}

void OpponentSystem::CreateHero(ECamp camp, bool isRandom) {
    if (Battle->IsFinished() || XBackpackManager::GetPirates(*Battle, _camp).empty()) return;
    const PlayerEntity& side = *Battle->GetPlayerEntity(_camp);
    const HeroRoll roll{.Star = side.RandomSommonLv(), .RepetitionProbability = side.SummonExistingRate};
    MapSystemBase& map = *Battle->GetMapSystem();
    // The camp passed in decides only where the hero goes; the roll's star and repetition come
    // from this system's own side. The effect is shown only if the hero was really placed.
    BattleBlock* block = isRandom ? map.GetRandomBlock(camp) : map.GetPriorityBlock(camp);
    if (block && Battle->GetHeroOperateSystem()->PlaceHero(*block, roll)) ShowBlockEffect(*block, BoardEffect::Summon);
}

void OpponentSystem::UpdateCaptainRate(bool aiWin) {
    _captainUpgradeRate *= DataManager::GlobalFloat(aiWin ? "R7AILevelWinChange" : "R7AILevelLostChange");
    // The limit comes after the change, so a win can't lift a side with few hearts above it: 0.38
    // * 1.2 = 0.456 becomes 0.4.
    LimitCaptainRate(Battle->Context.Opponents.MainOpponent().HP);
    LogRate("---AI船长概率: ");
}

bool OpponentSystem::CheckUpgradeCaptain(ECamp camp) const {
    const PlayerEntity* side = Battle->GetPlayerEntity(camp);
    // The rate is the share of silver the side is willing to spend: at 0.5, a price of 100 is paid
    // only with 200 silver in hand.
    return side && _captainUpgradeRate * float(side->SilverCoin) >= float(side->GetCaptainNextLvPrice()) &&
           side->IsCanUpCaptainLevel();
}

std::optional<AttributeValues> OpponentSystem::GetOpponentAttribute(const std::string& uid) const {
    const AttributeValues* values = Record() ? Record()->AttributeComponentDict.Find(uid) : nullptr;
    return values ? std::optional(*values) : std::nullopt;
}

std::optional<AttributeValues> OpponentSystem::GetOpponentAttributeByCid(int cid) {
    const LineUp& pool = GetAllHeros();
    // Searches from the back, so of several heroes with the same Cid the last one counts, whereas
    // GetHeroData returns the first.
    const auto last = std::ranges::find(pool.rbegin(), pool.rend(), cid, &HeroData::Cid);
    return last == pool.rend() ? std::nullopt : GetOpponentAttribute((*last)->Uid);
}

Opponent* OpponentSystem::Record() const { return Battle->GetCombatant(ECamp::Opponent); }

void OpponentSystem::BuildPool() {
    const bool isFirstBattle =
        Battle->Context.Type == CombatType::Main && PlayerManager::Ins().PlayerData().ChallengeTimes < 2;
    _herosPool = isFirstBattle ? InitFirstMatchHeroPool() : GetHeroPool();
    // Reads _herosPool, so it must follow the choice of heroes.
    UpdateAllHeroAttr();
}

void OpponentSystem::StoreAttributes(const HeroData& hero, const AttributeComponent& component) {
    // The record must exist; UpdateAllHeroAttr checks this before it calls here.
    Record()->AttributeComponentDict.Set(hero.Uid, ValuesOf(component));
}

void OpponentSystem::LimitCaptainRate(int hp) {
    // Only ever lowers the rate; one already below the limit stays.
    if (hp <= fewHearts) _captainUpgradeRate = std::min(_captainUpgradeRate, cautiousRate);
}

void OpponentSystem::LogRate(const char* text) const {
    engine::Log(engine::LogLevel::Log, text, engine::Format("{0:0.#}", _captainUpgradeRate));
}

LineUp OpponentSystem::GetHeroPool() const {
    Opponent* record = Record();
    if (!record) return {};
    // The random crew is kept in the record, so later calls find the same heroes instead of
    // drawing again.
    if (record->DressHeros.empty())
        record->DressHeros = OpponentManager::RandomHeros(Battle->Context.PlayerData.Cup, crewSize);
    OpponentManager::CheckCaptainData(record->DressHeros, Battle->GetCups(ECamp::Opponent));
    return record->DressHeros;
}

// A newcomer meets a crew of the usual size at level 1, whoever the server has found for him.
LineUp OpponentSystem::InitFirstMatchHeroPool() const {
    LineUp heroes = InitServerAI();
    if (heroes.empty()) heroes = InitLocalAI();

    LineUp pool;
    for (int campType : {HeroCamp::Pirate, HeroCamp::SeaMonster}) {
        LineUp crew = OfCampType(heroes, campType);
        if (int(crew.size()) > crewSize) {
            // Shuffled before the cut, so the four that remain are a random choice. A crew of four
            // or fewer keeps its order and isn't filled up.
            engine::SharedRandom().Shuffle(crew);
            crew.resize(crewSize);
        }
        // The heroes are shared pointers, so this also changes them in the list they were taken
        // from.
        for (const HeroPtr& hero : crew) hero->Lv = 1;
        pool.insert(pool.end(), crew.begin(), crew.end());
    }
    // Searched in the unfiltered list: the captain needs no IsShow and keeps his level. The pool
    // thus has at most 4 + 4 + 1 = 9 heroes.
    const auto captain = std::ranges::find(heroes, HeroCamp::Captain, &HeroData::CampType);
    if (captain != heroes.end()) pool.push_back(*captain);
    return pool;
}

LineUp OpponentSystem::InitLocalAI() const {
    LineUp heroes;
    // Ids without a row are skipped, and a level below 1 in the table is raised to 1.
    for (int id : DataManager::GlobalInts("FirstEnemyLineup"))
        if (const HeroCfg* row = FindRow<HeroCfg>(id))
            heroes.push_back(std::make_shared<HeroData>(id, std::max(row->HeroLevel, 1)));
    Battle->Context.Opponents.CreateDefaultOpponent(Battle->TopPlayerDataInsID, heroes);
    return heroes;
}

// On the ladder, what the server knows of a hero replaces what would be worked out here.
void OpponentSystem::UpdateAllHeroAttr() {
    Opponent* record = Record();
    if (!record) return;
    const CombatType type = Battle->Context.Type;
    // Collected once from the whole pool, as each hero's entries are worked out from the full
    // list.
    const std::vector<int> skillListIds = PeripheryAttrTool::CollectSkillListIds(_herosPool);
    for (const HeroPtr& hero : _herosPool) {
        // A new component for each hero, so no value carries over from the one before. Only its
        // current values are kept, by StoreAttributes.
        AttributeComponent component;
        const AttributeValues* uploaded = type == CombatType::Main ? record->Attr.Find(hero->Cid) : nullptr;
        if (uploaded) {
            // The defaults come first, so attributes missing from the uploaded set still have a
            // value.
            component.InitDefaultValue();
            for (const auto& entry : *uploaded) component.SetValue(AttrType(entry.Key), {.Override = entry.Value});
        } else {
            // Also used on the ladder for a hero whose Cid has no uploaded values.
            PeripheryAttrTool::Recompute(
                component, PeripheryAttrTool::GetHeroEntries(*hero, hero->Lv, skillListIds, _herosPool, type));
        }
        StoreAttributes(*hero, component);
    }
}

}   // namespace game::battle
