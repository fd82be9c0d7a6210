// How a planned wave comes onto the board: all its monsters are created at once and parked off the board. Then they are
// born one by one, or a boss takes their place.

#include "battle/core/AssetCacheManager.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/PathConfig.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/flow/TurnRows.h"
#include "battle/flow/UISystem.h"
#include "battle/flow/WaveSystem.h"
#include "data/hero/HeroData.h"
#include "data/player/RankTool.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HatchCfg.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/XMonsterCfg.h"

#include <stdexcept>

namespace game::battle {
namespace {

using engine::Task;
using engine::Vector3;

constexpr int fullWaveSize = 15;   // one monster for each cell of a board
constexpr Vector3 parkingPos = {9999, 0, 0};
constexpr engine::Vector2 templatePos = {0, -100};

constexpr int bossGatherEffect = 185, bossAppearEffect = 184, bossRoarEffect = 188;
constexpr float bossGateDistance = 2;
constexpr size_t maxSacrifices = 6;
constexpr double sacrificeIntervalMs = 500, bossWaitMs = 1000;
constexpr float sacrificeWalkSeconds = 1;

// Hero 12 at quality 3 gives 123. Keys stay distinct only while the quality is below 10.
int TemplateKey(int heroId, int quality) { return heroId * 10 + quality; }

// The pauses between births and in the boss's entrance wait on this token. Cancelling it ends them
// with engine::Cancelled, which SpawnWaveMonster catches.
engine::CancelToken BirthToken() { return TokenOf(CancelTokenType::EnemyBorn); }

// A monster with no hit points must still be born, or it would never die and leave the registry.
bool CanBeBorn(const engine::Ref<MonsterEntity>& monster) {
    return monster && monster->DeathComp->Type == DeathType::ALIVE;
}

void SetFullLife(MonsterEntity& monster, float maxHp) {
    // The maximum goes first, since the current life is then filled up to it.
    monster.AttrComponent->SetValue(AttrType::MaxHP, {.Override = maxHp});
    monster.SetCurrentHP2MaxHP();
}

// One whose birth fails has to go, or the turn would never end.
void GiveBirth(MonsterEntity& monster) {
    try {
        // An error stays in here, so the loop in SpawnMonstersWithAnimation goes on to the next
        // monster.
        monster.OnBorn();
    } catch (...) {
        engine::LogCurrentError("a monster's birth");
        monster.SetDead();
    }
}

void Sacrifice(const engine::Ref<MonsterEntity>& monster) {
    // This may run from a tween's end or after several pauses, when the monster can be gone or
    // dead already.
    if (!CanBeBorn(monster)) return;
    monster->SetCanWalk(false);
    monster->SetDead();
}

}   // namespace

// Loads the side's models and builds the monsters of a full board now, since a wave is made in a single frame.
Task<> WaveSystem::OnLoading() {
    const LineUp& crew = Battle->GetCombatant(Camp)->DressHeros;
    const int kindsPerWave = std::max(int(SpawnType), 1);
    // Only sea monsters that have something to summon use up this number, because the decrement
    // stands last in the condition below.
    int kindsLeft = int(ESpawnType::Four);
    for (const auto& hero : crew) {
        const HeroFightCfg* fight = FindRow<HeroFightCfg>(hero->Config()->HeroFightStarID);
        if (!fight) continue;
        for (std::string_view model : fight->HeroStarModel)
            AssetCacheManager::Ins()->GetAssets<engine::Template>(PathConfig::GetHeroModelPath(model));
        // The added 1 makes up for the integer division: with two kinds, 15 / 2 + 1 = 8 of each
        // cover a board of 15, where 7 would not. Only the monster of the lowest quality is built
        // ahead.
        if (hero->CampType() == HeroCamp::SeaMonster && !fight->SummonMonsterId.empty() && kindsLeft-- > 0)
            Battle->Entities().PreloadMonsters(*Battle, fight->SummonMonsterId[0], fullWaveSize / kindsPerWave + 1);
    }
    co_return;
}

HeroEntity* WaveSystem::GetHeroTemplate(int heroId, int quality) const {
    const auto* templates = _heroTemplates.Find(Battle->GetInsID(Camp));
    return templates ? templates->Get(TemplateKey(heroId, quality)) : nullptr;
}

Task<> WaveSystem::SpawnWaveMonster() {
    // The whole wave is made before the first pause. Both branches take it over by move, so
    // `monsters` must not be used after them.
    Monsters monsters = CreateAllMonstersForWave();
    try {
        if (const BossEntry* boss = BossOfTurn())
            co_await SpawnBoss(std::move(monsters), *boss);
        else
            co_await SpawnMonstersWithAnimation(std::move(monsters));
    } catch (const engine::Cancelled&) {
        // Leaving the battle is an expected end, so unlike the case below it is only logged and
        // the monsters are left alone.
        engine::Log(engine::LogLevel::Log, "OnBeginWave 出怪失败: ", "the battle was left");
    } catch (...) {
        engine::LogCurrentError("OnBeginWave 出怪失败");
        Battle->Entities().SetCampAllMonsterDead(Camp);   // the turn waits for those that were never born
    }
}

WaveSystem::Monsters WaveSystem::CreateAllMonstersForWave() {
    // OnBeginWave has set IsBossWave by now. In a boss turn these monsters only feed the entrance,
    // and ShowBoss brings the life to show, so they must not count towards the wave's bar.
    const bool isNormal = IsBossWave == WaveBossState::Normal;
    Monsters monsters;
    for (const SpawnMonsterInfo& info : SpawnInfos) {
        MonsterEntity* monster = CreateSingleMonster(info);
        // One that could not be made is left out of the list and of the bar's total, and the wave
        // goes on without it.
        if (!monster) continue;
        monsters.emplace_back(monster);
        if (isNormal) Main().UI().UpdateTotalHP(Camp, monster->GetAttValue(AttrType::MaxHP));
    }
    if (isNormal) Main().UI().UpdateMonsterHP(Camp);
    return monsters;
}

MonsterEntity* WaveSystem::CreateSingleMonster(const SpawnMonsterInfo& info) {
    if (Battle->IsFinished()) return nullptr;
    // Declared outside the try block, so that the handler can release a monster whose later setup
    // threw.
    MonsterEntity* monster = nullptr;
    try {
        monster = &Battle->Entities().CreateMonster(*Battle, Camp, info.MonsterID, parkingPos);
        // The hero's attributes must be in place before the growth, which changes the values it
        // finds.
        UpdateAttribute(*monster, info.Quality);
        ApplyGrowth(*monster);
        monster->EntityObj->SetPosition(parkingPos);
        return monster;
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error, "创建怪物失败: ", error.what());
        Battle->Entities().ReleaseMonster(monster);   // or the turn would never end
        return nullptr;
    }
}

// A monster takes its attributes from a hidden copy of its hero, made once for each quality.
void WaveSystem::UpdateAttribute(MonsterEntity& monster, int quality) {
    const int cid = monster.Config->HeroID;
    HeroEntity* hero = GetHeroTemplate(cid, quality);
    // The first monster of a hero and quality pays for the template, and later ones of the same
    // owner reuse it.
    if (!hero) {
        BattleBlock cell(*Battle, false);
        cell.IsTemplate = true;
        cell.Camp = Camp;
        cell.Pos = templatePos;
        const int key = TemplateKey(cid, quality);
        if (std::shared_ptr<HeroData> data = GetTemplateData(cid))
            hero = Battle->Entities().CreateHero(*Battle, cell, std::move(data), Camp, 1, key);
        // CreateSingleMonster catches this and drops just the one monster. As it comes before the
        // template is stored, no null gets into the map and the next monster tries again.
        if (!hero) throw std::runtime_error("the side has no hero " + std::to_string(cid));
        _heroTemplates[Battle->GetInsID(Camp)].Set(key, hero);
    }
    monster.ConfigAttrFromHero(*monster.Config, quality, *hero);
}

// By the turn, then by the turns that both sides have held, then for the opponent by the player's rank and his losses
// in a row.
void WaveSystem::ApplyGrowth(MonsterEntity& monster) const {
    AttributeComponent& attributes = *monster.AttrComponent;
    if (const HatchCfg* turn = FindTurnRow(_turn)) {
        // An entry needs at least three numbers, and the first names the attribute.
        for (CfgArray<int> change : turn->HatchPowerUp) {
            attributes.CulAttrValues({change[0], change[1], float(change[2])});
            // A changed maximum does not move the current life by itself, so it is filled up
            // again.
            if (change[0] == int(AttrType::MaxHP)) monster.SetCurrentHP2MaxHP();
        }
    }

    if (const int held = Battle->DefenseSuccessfulTimes; held > 0)
        attributes.AddValue(AttrType::MaxHP, AttrParamFlag::Percent, float(held * _defenseSuccessHpGrowth));

    if (Camp != ECamp::Opponent || Battle->Context.Type != CombatType::Main) return;
    const CfgArray<int> rate = RankTool::GetMainRank(MainBattle::PlayerCup())->AIMonsterHpPowerUp;
    // A rate equal to PERCENT_W leaves the life as it is, and one twice as high doubles it. A rate
    // of zero or less is skipped, since it would leave no life at all.
    if (!rate.empty() && rate[0] > 0)
        SetFullLife(monster, attributes.GetValueF(AttrType::MaxHP) / GameConfig::PERCENT_W * float(rate[0]));
    // The maximum is read anew, so this factor multiplies whatever the rank's rate has made of it.
    if (Battle->MonsterHpCorrection != 1)
        SetFullLife(monster, attributes.GetValueF(AttrType::MaxHP) * Battle->MonsterHpCorrection);
}

// Takes the list by value, because the coroutine needs it across its pauses. Every birth is
// preceded by one interval, the first included.
Task<> WaveSystem::SpawnMonstersWithAnimation(Monsters monsters) {
    int bornCount = 0;
    for (const engine::Ref<MonsterEntity>& monster : monsters) {
        // Asked before each birth, so a wave can end early with its remaining monsters still
        // parked.
        if (ShouldStopSpawning()) co_return;
        co_await engine::Delay(_monsterRefreshTime, BirthToken());
        // The monster may have died or gone during the pause, so this test has to follow it.
        if (!CanBeBorn(monster)) continue;
        // CreateAllMonstersForWave has already added this much to the bar. If a birth raises the
        // maximum from 100 to 120, only the 20 are added below.
        const int plannedLife = monster->GetAttValue(AttrType::MaxHP);
        GiveBirth(*monster);
        Main().UI().UpdateTotalHP(Camp, monster->GetAttValue(AttrType::MaxHP) - plannedLife);   // from cards
        // The count stands first in the condition so that it goes up for every birth, and the call
        // can only come with the first one.
        if (++bornCount == 1 && Camp == ECamp::Opponent && Main().OpponentHp() == 1)
            Main().CreateFirstMonsterWhenOppOneBlood();
    }
}

// The hurt is looked up for the other camp, the one this wave is sent against.
bool WaveSystem::ShouldStopSpawning() const { return Battle->CheckHurt(OtherCamp(Camp)) || Battle->IsFinished(); }

// `entry` is a copy, so the coroutine does not depend on the battle's boss list while it waits.
Task<> WaveSystem::SpawnBoss(Monsters monsters, BossEntry entry) {
    if (monsters.empty()) {   // a side without sea monsters gets no boss
        IsBossWave = WaveBossState::BossBattle;
        // The panel waits for both bosses, so this side has to report even without one.
        Main().UI().ShowBoss(Camp, 0);
        co_return;
    }
    float totalHp = 0;
    for (const engine::Ref<MonsterEntity>& monster : monsters) totalHp += monster->GetAttValueF(AttrType::MaxHP);
    // Ten monsters of 300 and a rate of half PERCENT_W make a boss of 1500. The sum has to be
    // taken here, before the wave is moved into BossPreShow.
    const float bossHp = totalHp * float(entry.HpRatePer10000) / GameConfig::PERCENT_W;

    // Held by a Ref through the pauses, so that CanBeBorn can tell afterwards whether the boss is
    // still there.
    const engine::Ref<MonsterEntity> boss =
        Battle->Entities().CreateMonster(*Battle, Camp, entry.MonsterID, parkingPos);
    boss->ConfigAttrFromMoster(*boss->Config, XGameConfig::Monster::TopQuality, *boss, nullptr, {}, true);
    // It needs life already, or its camp would count as dead once the wave is gone.
    SetFullLife(*boss, bossHp);

    const MapSystemBase& map = *Battle->GetMapSystem();
    const Vector3 from = (Camp == ECamp::Player ? map.HeroSpawnPos() : map.EnemySpawnPos()).WithZ();
    // The player's boss stands 2 above its spawn point and the opponent's 2 below.
    const Vector3 to = from + Vector3{0, Camp == ECamp::Player ? bossGateDistance : -bossGateDistance, 0};
    EffectManager& effects = *EffectManager::Ins();
    const EffectRef gathering = effects.ShowEffect(bossGatherEffect, to);
    co_await BossPreShow(std::move(monsters), from, to);
    // The last of six walkers sets out at 2.5 s and arrives at 3.5 s, while BossPreShow returns at
    // 3 s. This second of waiting lets him vanish before the boss appears at 4 s.
    co_await engine::Delay(bossWaitMs, BirthToken());
    effects.ReleaseEffect(gathering);
    IsBossWave = WaveBossState::BossBattle;
    if (!CanBeBorn(boss)) co_return;

    // Called without GiveBirth, so an error here reaches SpawnWaveMonster, which then kills the
    // camp's monsters.
    boss->OnBorn();
    // Set once more, so that the boss starts from `bossHp` whatever its birth did to its life.
    SetFullLife(*boss, bossHp);
    effects.ShowEffect(bossAppearEffect, to);
    boss->EntityObj->SetPosition(to);
    effects.ShowEffect(bossRoarEffect, boss->EntityObj);
    // The boss was put down beyond its spawn point, so its path goes on one point further.
    boss->MoveComponent->SetNextPathsIdx(boss->MoveComponent->GetNextPathsIdx() + 1);
    Main().UI().ShowBoss(Camp, boss->GetAttValue(AttrType::HP));
}

// The first monsters of the wave walk to where the boss will stand, and the rest just vanish.
Task<> WaveSystem::BossPreShow(Monsters monsters, Vector3 from, Vector3 to) {
    for (const engine::Ref<MonsterEntity>& monster : monsters) {
        // These monsters are not born in the usual way. The whole wave is prepared before the
        // first pause, including those that will not walk.
        monster->SkillComponent->Clear();
        monster->SetCanWalk(true);
        monster->AttrComponent->SetValue(AttrType::Unbeatable, {.Override = 1});
        monster->AttrComponent->SetValue(AttrType::Conceal, {.Override = 1});
    }
    const size_t walkers = std::min(monsters.size(), maxSacrifices);
    for (size_t i = 0; i < walkers; ++i) {
        // A monster that has gone in the meantime is passed over, but its interval is still waited
        // for, so the timing stays the same.
        if (const engine::Ref<MonsterEntity> monster = monsters[i]) {
            monster->EntityObj->SetPosition(from);
            monster->MonsterAnimatorComponent->SetWalk();
            // The callback holds its own Ref, because the last walk ends after this coroutine and
            // its list are gone.
            engine::TweenPosition(*monster->EntityObj, to, sacrificeWalkSeconds)
                .Ease(engine::EaseType::Linear)
                .OwnedBy(*monster)
                .OnDone([monster] { Sacrifice(monster); });
        }
        co_await engine::Delay(sacrificeIntervalMs, BirthToken());
    }
    for (size_t i = walkers; i < monsters.size(); ++i) Sacrifice(monsters[i]);
}

}   // namespace game::battle
