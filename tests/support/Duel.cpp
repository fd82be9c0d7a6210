#include "support/Duel.h"

#include "battle/board/MapSystem.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/bullet/ShotBase.h"
#include "battle/core/BattleProbe.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/view/BattleReportWindow.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/HeroRoleManager.h"
#include "features/level/SettlementRules.h"
#include "features/level/SettlementWindow.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "support/TestTables.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "tables/HeroCfg.h"
#include "tables/XMapCfg.h"

#include <mutex>
#include <set>

using namespace game;
using namespace game::battle;
using engine::Clock;

namespace {

constexpr int AllMapsAndBossesCups = 1200, EvenLevel = 5, LeaderQuality = 5;
constexpr double LongestDuel = 20 * 60;

// The heroes of a camp. Crews are drawn before the game starts, so it can't look them up.
std::vector<int> Roster(int camp) {
    static TableReader tables = TablesOfThisBuild();
    std::vector<int> ids;
    for (const HeroCfg& hero : tables.GetTable<HeroCfg>())
        if (hero.CampType == camp) ids.push_back(hero.ID);
    return ids;
}

std::vector<int> RandomCrew(engine::Rng& random, size_t pirates, size_t monsters) {
    std::vector<int> crew;
    for (const auto& [camp, count] :
         {std::pair(HeroCamp::Pirate, pirates), {HeroCamp::SeaMonster, monsters}, {HeroCamp::Captain, 1}}) {
        std::vector<int> ids = Roster(camp);
        random.Shuffle(ids);
        ids.resize(count);
        crew.insert(crew.end(), ids.begin(), ids.end());
    }
    return crew;
}

// The first of each camp leads it, if his quality allows that.
void Train(const HeroList& crew, int level, int captainSkillLevel) {
    int lastCamp = 0;
    for (const auto& hero : crew) {
        hero->Lv = level;
        const bool isFirst = std::exchange(lastCamp, hero->CampType()) != hero->CampType();
        if (hero->CampType() == HeroCamp::Captain)
            hero->SetCaptainSkill(std::vector(3, captainSkillLevel));
        else
            hero->LeaderSkillActive = isFirst && hero->Quality() == LeaderQuality;
    }
}

void Prepare(const Duel& duel) {
    GetData<PlayerDB>().LuckyPoint = duel.LuckyPoint;
    Train(HeroRoleManager::Ins().GetLineUp(), duel.Level, duel.CaptainSkillLevel);
    Train(MatchDataManager::Ins().OpponentData()->dress_heros, duel.Setup.OpponentLevel, duel.CaptainSkillLevel);
}

// Collects what the battle's probe reports.
class Census {
public:
    Census() {
        BattleProbe& probe = BattleProbe::Ins();
        probe.SkillCast = [this](int id) { _skills.insert(id); };
        probe.BuffAdded = [this](int id) { _buffs.insert(id); };
        probe.ShotFired = [this](engine::Node& object) {
            AddKinds(object);
            const ShotBase* shot = object.Get<ShotBase>();
            for (engine::Node* node = shot ? shot->Emitter.Get() : nullptr; node; node = node->Parent())
                AddKinds(*node);
        };
    }
    ~Census() { BattleProbe::Ins() = {}; }

    void WriteTo(DuelResult& result) const {
        result.Skills.assign(_skills.begin(), _skills.end());
        result.Buffs.assign(_buffs.begin(), _buffs.end());
        result.Shapes.assign(_shapes.begin(), _shapes.end());
    }

private:
    void AddKinds(const engine::Node& object) {
        object.ForEach<engine::Component>([this](engine::Component& each) { _shapes.insert(each.Kind().Name); });
    }

    std::set<int> _skills, _buffs;
    std::set<std::string_view> _shapes;
};

DuelSide SideOf(const BattleDriver& game, ECamp camp, const std::optional<std::vector<int>>& crew) {
    DuelSide side;
    side.Crew = crew.value_or(std::vector<int>());
    const SideStatistics statistics = HeroStatisticsManager::Ins()->GetStatisticsData(camp == ECamp::Player);
    for (int id : side.Crew) {
        const auto hero = std::ranges::find(statistics.Heroes, id, &StatisticsData::Cid);
        side.Damage.push_back(hero == statistics.Heroes.end() ? 0 : hero->Damage);
    }
    for (const auto& [id, times] : SkillSelectionManager::Current()->GetSelectSkillList(game.Battle().GetInsID(camp)))
        side.Cards.insert(side.Cards.end(), size_t(times), id);
    side.Hearts = game.Battle().GetCombatant(camp)->HP;
    side.CaptainLevel = game.Side(camp).CaptainLevel;
    return side;
}

void Fight(BattleDriver& game, const std::function<bool(BattleDriver&)>& eachFrame, DuelResult& result) {
    const MainBattle& battle = game.Battle();
    const double start = Clock::UnscaledTime();
    double waveStart = Clock::Time();
    while (!battle.IsFinished() && Clock::UnscaledTime() - start < LongestDuel && (!eachFrame || eachFrame(game))) {
        const bool wasInTurn = battle.IsSelfTurn(ECamp::Player);
        const int playerHearts = battle.PlayerHp(), opponentHearts = battle.OpponentHp();
        game.Frame();
        if (!wasInTurn) waveStart = Clock::Time();
        result.LongestWave = std::max(result.LongestWave, float(Clock::Time() - waveStart));
        if (wasInTurn && !battle.IsSelfTurn(ECamp::Player))
            result.HeartsLost +=
                "-POB"[(battle.PlayerHp() < playerHearts) + 2 * (battle.OpponentHp() < opponentHearts)];
    }
    result.Seconds = float(Clock::UnscaledTime() - start);
    result.Turns = battle.GetCurrTurnNum();
    result.HasEnded = battle.IsFinished();
    result.Score = battle.BattleState == EBattleState::Win ? 1 : battle.BattleState == EBattleState::Tie ? 0.5f : 0;
}

}   // namespace

Duel Duel::Even(uint64_t seed) {
    engine::Rng random(~seed);
    Duel duel;
    duel.Setup = {.Seed = seed, .OpponentLevel = EvenLevel, .IsComputerOn = true, .Cups = AllMapsAndBossesCups};
    duel.Setup.Crew = RandomCrew(random, 4, 4);
    duel.Setup.OpponentCrew = RandomCrew(random, 4, 4);
    duel.Setup.MonsterKinds = 1 + (random.Range(0, 10) + 2) / 3;   // by the weights of HatchMonsterType
    duel.Level = EvenLevel;
    return duel;
}

Duel Duel::Wild(uint64_t seed) {
    engine::Rng random(~seed);
    const auto size = [&] { return size_t(std::min(random.Range(1, 10), 4)); };
    Duel duel = Even(seed);
    for (auto* crew : {&duel.Setup.Crew, &duel.Setup.OpponentCrew}) {
        const size_t pirates = size();
        *crew = RandomCrew(random, pirates, size());
    }
    duel.Setup.Cups = random.Range(0, 3500);
    duel.Level = random.Range(1, 31);
    duel.Setup.OpponentLevel = std::clamp(duel.Level + random.Range(-3, 4), 1, 30);
    duel.LuckyPoint = random.Range(0, Skipper + 1);
    duel.CaptainSkillLevel = random.Range(0, 6);
    const PlayStyle styles[] = {
        {}, {}, {}, PlayStyle::Careless(), {.LevelShare = 1}, {.IsCareless = true, .MergesAtOnce = true}};
    duel.Style = styles[random.Range(0, int(std::size(styles)))];
    return duel;
}

Duel Duel::First(uint64_t seed) {
    Duel duel;
    duel.Setup = {.Seed = seed, .IsComputerOn = true, .ChallengeTimes = 1};
    duel.Setup.MonsterKinds = Even(seed).Setup.MonsterKinds;
    duel.Style = PlayStyle::Careless();
    duel.LuckyPoint = Deckhand;
    return duel;
}

Duel Duel::Chess(uint64_t seed, int points) {
    Duel duel = Even(seed);
    duel.Setup.Cups = points;
    duel.Setup.LobbyOpponents = 7;
    return duel;
}

DuelResult Play(const Duel& duel, const std::function<bool(BattleDriver&)>& eachFrame) {
    DuelResult result;
    result.Seed = int(duel.Setup.Seed);
    std::mutex errorsMutex;
    {
        const engine::LogListener listener([&](engine::LogLevel level, std::string_view line) {
            const std::lock_guard lock(errorsMutex);
            if (level >= engine::LogLevel::Error) result.Errors.emplace_back(line);
        });
        BattleSetup setup = duel.Setup;
        setup.BeforeLoading = [&] { Prepare(duel); };
        BattleDriver game(setup);
        result.Map = GetRow<XMapCfg>(game.Battle().GetSystem<MapSystem>()->MapID()).Name;

        const Census census;
        const ScriptedPlayer player(duel.Style, setup.Seed);
        Fight(game, eachFrame, result);
        result.Replacements = player.Replacements;
        result.Player = SideOf(game, ECamp::Player, setup.Crew);
        result.Opponent = SideOf(game, ECamp::Opponent, setup.OpponentCrew);
        census.WriteTo(result);
        if (result.HasEnded && eachFrame) eachFrame(game);
        if (!result.HasEnded) return result;
        if (setup.LobbyOpponents) {
            BattleContext& lobby = game.Battle().Context;
            result.Place = SettlementRules::CalAutoChessRank(lobby.PlayerData, lobby.Opponents.GetOpponents())
                               .Get(lobby.PlayerData.InsID);
            result.HasEnded = game.WaitFor<SettlementPresenter>();
        } else {
            result.HasEnded = game.WaitFor<BattleReportPresenter>();
        }
    }
    return result;
}
