// What the battle offers although no row, map or window uses it yet.
#include "battle/board/AISystem.h"
#include "battle/board/OpponentSystem.h"
#include "battle/board/SideBattleSystems.h"
#include "battle/board/SpawnPoints.h"
#include "battle/bullet/ShotBench.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/core/MonsterGroupTool.h"
#include "battle/core/PathConfig.h"
#include "battle/core/PathPoint.h"
#include "battle/core/Reward.h"
#include "battle/core/XCommonTools.h"
#include "battle/effect/EffectHelper.h"
#include "battle/effect/EffectManager.h"
#include "battle/effect/EffectPreload.h"
#include "battle/effect/EffectScripts.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/anim/SummonAnimatorComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/display/ModelComponents.h"
#include "battle/entity/move/FindPathComponent.h"
#include "battle/entity/move/MonsterMoveComponentAssist.h"
#include "battle/entity/move/SummonMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/entity/state/SummonStateComponent.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/SideWaveSystems.h"
#include "battle/flow/StrengthenListData.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/anim/Animator.h"
#include "engine/anim/FeedbackPlayer.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "support/ExpectLog.h"
#include "support/TestTables.h"
#include "tables/FightPastChallengeCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"

#include <set>

using namespace skill_test;
using enum AttrType;

namespace {

constexpr ECamp Player = ECamp::Player, Enemy = ECamp::Opponent;
constexpr int Plain = 4020060;   // the ghost ship has no tricks

struct SummonRow {
    Cells Numbers;
    XMonsterCfg Row;
};

// A hero with a fast summon that has no skills. Its row is a base, so that it outlives the battle.
class SummonBench : SummonRow, public SkillBench {
public:
    SummonBench() {
        Row = GetRow<XMonsterCfg>(Plain);
        Row.SkillID = Numbers({-1});
        Row.Attribute = Numbers.Rows({{int(HP), 50}, {int(Speed), 120000}});
        Summon.OnRelease();
        Summon.OnActive(Row, {}, &Hero);
        Summon.EntityObj->SetShown(true);
    }

    HeroEntity& Hero = Passive();
    SummonEntity& Summon = Entities().CreateSummon(Plain, {}, &Hero);
};

}   // namespace

TEST(SpareSystems, TheLoadingStepOfASideBattleDropsTheBondsAndAnnouncesTheHeroes) {
    BattleDriver game;
    int announcements = 0;
    const auto listener =
        ZaveDedi::StrEventMgr().Add(XEventConfig::AllHerosIsLoaded, [&](const auto&) { ++announcements; });
    HeroStatisticsManager::Ins()->PlayerBondsSkills.emplace_back();
    Spawn(game.Battle(), game.Battle().AddSystem<AutoLoadBattleSystem>().OnLoading());
    EXPECT_EQ(announcements, 1);
    EXPECT_TRUE(HeroStatisticsManager::Ins()->PlayerBondsSkills.empty());

    const AutoWaveSystem& waves = game.Battle().AddSystem<AutoWaveSystem>();
    game.StartTurn();
    EXPECT_EQ(std::pair(waves.GetCurrTurnNum(), game.Battle().GetCurrTurnNum()), std::pair(0, 1));
}

TEST(SpareSystems, WavesChangeTheirKindsAndKnowTheirMonsters) {
    BattleDriver game({.OpponentCrew = {{Polly, 522001, 601001}}});
    WaveSystem &own = game.Battle().Waves(Player), &theirs = game.Battle().Waves(Enemy);
    std::vector<int> ownKinds;
    std::set<int> theirKinds;
    for (int i = 0; i < 40; ++i) {
        own.ChangeSpawn();
        theirs.ChangeSpawn();
        if (i < 5) ownKinds.push_back(int(own.SpawnType));
        theirKinds.insert(int(theirs.SpawnType));
    }
    EXPECT_EQ(ownKinds, (std::vector{3, 2, 1, 4, 3}));
    EXPECT_EQ(theirKinds, (std::set{1, 2, 3, 4}));

    EXPECT_EQ(own.GetHeroMonsterMap().size(), 4u * 5);
    EXPECT_EQ(theirs.GetHeroMonsterMap().Values(), std::vector(5, 522001));
}

TEST(SpareSystems, ATurnTimesOutAfterAMinute) {
    SkillBench game;
    engine::Clock::SetTimeScale(6);
    game.Step(9.5s);
    game.Battle().HeroWaves().ResetTime();
    game.Step(9.5s);
    EXPECT_FALSE(game.Battle().CheckTurnTimeOut());
    game.Step(1s);
    EXPECT_TRUE(game.Battle().CheckTurnTimeOut());
}

TEST(SpareSystems, EachLossInARowTakesTheHardestStrategyAway) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().CupNum = 500;
    const std::pair<int, std::set<int>> cases[] = {{0, {1, 2, 3}}, {1, {1, 2}}, {2, {1}}, {9, {1}}};
    for (const auto& [losses, strategies] : cases) {
        GetData<PlayerDB>().CombatFailCount = losses;
        std::set<int> drawn;
        for (int i = 0; i < 100; ++i) drawn.insert(MainBattle::GetDifficultyLevel());
        EXPECT_EQ(drawn, strategies) << losses << " losses";
    }
}

TEST(SpareEntities, TowersTilesAndShapesHaveTheirModels) {
    BattleDriver game;
    EntityManager& entities = game.Entities();
    engine::Scene::Create("Tower", &engine::Scene::Create("Group2")).SetPosition({2, 3, 0});
    const HeroEntity* tower = entities.CreateTower(game.Battle().GetCombatant(Enemy)->GetHeroData(Polly), Enemy, 2);
    EXPECT_EQ(tower->Position(), (Vector3{2, 3, 0}));
    EXPECT_TRUE(tower->EntityObj->Shown() && entities.GetHerosByCamp(Enemy).empty());
    EXPECT_EQ(entities.CreateBlock({1, 1}).Tag(), "BagGridFloor");

    engine::Node &sheep = entities.GetSheepSkeleton(), &pupa = entities.GetCicadaPupa();
    EXPECT_TRUE(sheep.Child("Body") && pupa.Child("Body"));
    entities.ReleaseSheep(&sheep);
    entities.ReleaseCicadaPupa(&pupa);
    EXPECT_FALSE(sheep.Shown());
    EXPECT_EQ(&entities.GetCicadaPupa(), &pupa);
    EXPECT_EQ(&entities.GetSheepSkeleton(), &sheep);
}

TEST(SpareEntities, AllMonstersAreFlaggedHeldAndKilledTogether) {
    SkillBench game;
    const engine::Ref<MonsterEntity> monster = game.Stand(Plain, MiddleCell);
    game.Entities().ShowMonsterEventFlag(true);
    EXPECT_EQ(monster->EntityObj->Child("FlagRoot")->ChildCount(), 1);

    game.Entities().SetAllMonsterHide();
    monster->TakeHurt(nullptr, 1000);
    game.Step(1s);
    EXPECT_EQ(monster->StateComponent->GetStateType(), StateType::Waiting) << "one that waits doesn't die by itself";
    game.Entities().SetAllMonsterDie();
    game.WaitUntil([&] { return game.Entities().Monsters.empty(); }, "their release");
}

TEST(SpareEntities, AMonstersOwnNumbersFollowThePowerUpAndTheDifficulty) {
    SkillBench game;
    MonsterEntity& monster = game.Stand(Plain, MiddleCell, 1000);
    Set(monster, BasicAtk, 10);
    game.Battle().MonsterHpCorrection = 0.75f;
    const KFValue changes[] = {{int(MaxHP), int(AttrParamFlag::Percent), 15000},
                               {int(Dodge), int(AttrParamFlag::Value), 300}};
    const float powerUp[] = {2, 3};
    monster.IniMonsterData(changes, powerUp);
    EXPECT_EQ(std::tuple(Life(monster), monster.GetBaseValue(HP)), std::tuple(2250, 3000));
    EXPECT_EQ(std::tuple(monster.GetAttValue(BasicAtk), monster.GetAttValue(Dodge)), std::tuple(30, 300));

    bool isPaid = false;
    monster.CoinFlyToAccount(monster.Position(), [&] { isPaid = true; });
    monster.AddComponent<DeathAttackComponent>().OnDeathAttack();
    EXPECT_EQ(monster.DeathComp->Type, DeathType::SystemKilled);
    game.WaitUntil([&] { return isPaid; }, "the coin");
}

TEST(SpareEntities, TreasureGoesBackToTheDefenderUnlessItsCarrierJumpsOverboard) {
    SkillBench game;
    const int hearts = game.Battle().PlayerHp();
    MonsterEntity& caught = game.Stand(Plain, MiddleCell);
    caught.TreasureCount = 1;
    caught.SetDead();
    EXPECT_EQ(game.Battle().PlayerHp(), hearts + 1);

    const engine::Ref<MonsterEntity> thief =
        game.Stand(Plain, game.Battle().GetMapSystem()->GetDiePoint(Enemy).WithZ());
    thief->TreasureCount = 1;
    game.WaitUntil([&] { return thief->IsDead(); }, "the jump");
    EXPECT_LT(Distance(thief->Position(), {-3, -1, 0}), 0.3f);
    game.WaitUntil([&] { return !thief; }, "its release");
    EXPECT_EQ(game.Battle().PlayerHp(), hearts + 1);
}

TEST(SpareEntities, ASummonWalksInCirclesAroundItsHero) {
    SummonBench game;
    SummonEntity& summon = game.Summon;
    const HeroEntity& hero = game.Hero;
    summon.StateComponent->AddMoveState();
    summon.MoveCom->SetCircleTarget(game.Hero);
    EXPECT_EQ(summon.Position(), hero.Position() + (Vector3{1, 0, 0}));

    game.Step(1s);
    EXPECT_EQ(summon.StateComponent->GetStateType(), StateType::Move);
    EXPECT_NEAR(Distance(summon.Position(), hero.Position()), 1, 0.001);
    EXPECT_GT(summon.Position().y, hero.Position().y + 0.5f);
    summon.TakeHurt(nullptr, 50);
    game.WaitUntil([&] { return game.Entities().Summons.empty(); }, "its release");
}

TEST(SpareEntities, ARouteClockRunsOnlyWhileItsMonsterMovesAndAPathComesBack) {
    SkillBench game;
    MonsterEntity& monster = game.Send(Enemy, Plain);
    auto& clock = monster.EntityObj->Add<MonsterMoveComponentAssist>();
    clock.MoveAssistType = EMoveAssistType::SRoute;
    game.Step(1s);
    Set(monster, Frozen, 1);
    game.Step(1s);
    EXPECT_NEAR(clock.curveValue, 0.25, 0.01);

    std::vector<Vector3> way;
    monster.AddComponent<FindPathComponent>().FindPath({1, 2, 0},
                                                       [&](const engine::FoundPath& path) { way = path.Points; });
    game.Step(0.1s);
    EXPECT_EQ(way, (std::vector{monster.Position(), Vector3{1, 2, 0}}));
}

TEST(SpareEntities, AModelFadesInAndFlashes) {
    SkillBench game;
    HeroEntity& hero = game.Passive();
    engine::Node& model = *hero.EntityObj;
    const auto& sprite = engine::Scene::Create("Sprite", &model).Add<engine::SpriteRenderer>();
    EXPECT_EQ(hero.AddComponent<SpriteComponent>().SpriteRender.Get(), &sprite);

    model.Add<SkeletonAlphaComponent>().SetWaitTime(true, 1, 0.1f);
    game.Step(0.4s);
    EXPECT_EQ(std::pair(hero.GetMeshRenderer()->Alpha, sprite.Alpha), std::pair(0.f, 0.f));
    game.Step(0.4s);
    EXPECT_EQ(std::pair(hero.GetMeshRenderer()->Alpha, sprite.Alpha), std::pair(1.f, 1.f));

    auto& flash = model.Add<engine::FeedbackPlayer>();
    flash.Feedbacks.emplace_back().Kind = engine::FeedbackKind::Flash;
    hero.AddComponent<FeedbackPlayComponent>().PlayTurnRed();
    EXPECT_TRUE(flash.IsPlaying());
}

TEST(SpareEntities, ExperienceCarriesOverSeveralLevels) {
    BattleDriver game;
    PlayerEntity& side = game.Side(Player);
    side.ChangeUpgradeExp(20 + 60 + 7);
    EXPECT_EQ(std::pair(side.Lv, side.Exp), std::pair(3, 7));
}

TEST(SpareSystems, APausedOpponentBuysNothing) {
    BattleDriver game({.IsComputerOn = true});
    AISystem& computer = *game.Battle().GetSystem<AISystem>();
    game.WaitUntil([&] { return !game.Entities().GetHerosByCamp(Enemy).empty(); }, "the first summon");
    computer.Pause();
    game.Step(0.5s);
    const size_t heroes = game.Entities().GetHerosByCamp(Enemy).size();
    game.Step(3s);
    EXPECT_EQ(game.Entities().GetHerosByCamp(Enemy).size(), heroes);
    computer.Resume();
    game.WaitUntil([&] { return game.Entities().GetHerosByCamp(Enemy).size() > heroes; }, "another one");
}

TEST(SpareSystems, TheWaitForATurnTakesTwoSecondsOrEndsWithItsToken) {
    SkillBench game;
    const engine::Task<> full = WaveSystem::WaitTurn();
    game.Step(1.9s);
    EXPECT_FALSE(full.IsDone());
    const engine::Task<> cut = WaveSystem::WaitTurn();
    game.Step(0.2s);
    EXPECT_TRUE(full.IsDone() && !cut.IsDone());

    CancelTokenManager& tokens = CancelTokenManager::Ins();
    tokens.CancelToken(CancelTokenType::Battlefield);
    game.Frame();
    EXPECT_TRUE(cut.IsDone());
    EXPECT_FALSE(tokens.IsCanceled(CancelTokenType::Battlefield)) << "the next wait gets a new token";
}

TEST(SpareSystems, TheBattleTellsItsStateAndCanBeEndedFromOutside) {
    BattleDriver game;
    OpponentSystem& opponent = *game.Battle().GetSystem<OpponentSystem>();
    EXPECT_GT(opponent.GetOpponentAttributeByCid(Polly).value().Get(int(BasicAtk)), 0);
    EXPECT_FALSE(opponent.GetOpponentAttributeByCid(7));
    const HeroEntity& hero = game.Place(Enemy, 0, Polly);
    EXPECT_EQ(hero.GetPlayerInsID(), hero.OwnerInsID);
    EXPECT_EQ(game.Entities().GetEntityByCamp(Enemy), &game.Side(Enemy));
    EXPECT_GE(game.Entities().GetHeroMaxRateOfFightToGridCount(), game.Place(Player, 0, Polly).GetAttValue(BasicAtk));

    game.StartTurn();
    EXPECT_EQ(game.Battle().Context.GetCurrWaveNum(), 1);
    EXPECT_EQ(std::get<2>(game.Battle().GetBattleInfo()), 2);
    EXPECT_EQ(game.Battle().GetHeroSynthesisNumb(), 2);
    WaveSystem& waves = game.Battle().Waves(Player);
    EXPECT_TRUE(waves.GetWinWaveCount() == 2 && !waves.IsEnableSelectSkill());
    EXPECT_EQ(GameManager::Ins()->GetMgr<EffectManager>(), EffectManager::Ins());
    GameManager::Ins()->GetBattleManager().ExitBattle();
    EXPECT_FALSE(game.Battle().InBattle());
    waves.ClearWaveIndex();
    EXPECT_EQ(waves.GetCurrTurnNum(), 0);
}

TEST(SpareSystems, TheBoardListsItsHeroesAndForgetsOne) {
    BattleDriver game;
    const HeroEntity& hero = game.Place(Player, 200, Polly, 3);
    game.Place(Player, 1, Polly);
    TileBlocks& board = game.Battle().GetMapSystem()->GetTileBlocksByCamp(Player);
    const auto& [index, entity, star] = board.GetHeroLocationList().Get(200);
    EXPECT_TRUE(index == 200 && &*entity == &hero && star == 3);
    Opponent record;
    record.UpdateHeroLocationList(board.GetHeroLocationList());
    EXPECT_TRUE(hero.Equals(record.GetHeroLocationList().Get(200).Data.Get()));

    board.RemoveBlockHeroEntity(&game.Cell(Player, 200), 1);
    EXPECT_EQ(board.GetHeroLocationList().Keys(), std::vector{1});
    ExpectLog("格子英雄数量不足1");
    board.RemoveBlockHeroEntity(&game.Cell(Player, 200), 1);
}

TEST(SpareSystems, APressShowsAHerosRangeOrMarksTheMonsterInFront) {
    SkillBench game;
    SpawnPoints& places = engine::Scene::Create("Places").Add<SpawnPoints>();
    places.HeroAttackRangeFlag = engine::Scene::Create("Flag").Add<engine::SpriteRenderer>();
    places.HeroAttackRangeDottedLine = engine::Scene::Create("Line").Add<engine::SpriteRenderer>();
    const auto point = [&](engine::InputEvent::Kind kind, const CombatEntity& entity) {
        const engine::ScreenPoint pixel = engine::Camera::Main()->WorldToScreen(entity.Position());
        engine::Input::Feed({.What = kind, .Position = {pixel.x, pixel.y}});
        game.Step(0.1s);
    };
    using enum engine::InputEvent::Kind;

    const MonsterEntity &behind = game.Dummy({-2.7f, -2.9f, 0}), &front = game.Dummy({-2.8f, -3, 0});
    game.Step(0.1s);
    point(Down, behind);
    point(Up, behind);
    const auto markers = EffectManager::Ins()->ShowRoot()->AllBelow<EffectFllowHelper>();
    ASSERT_EQ(markers.size(), 1u);
    EXPECT_NEAR(markers[0]->Object().Position().x, front.Position().x, 0.02);

    const HeroEntity& hero = game.Passive();
    game.Step(0.1s);
    point(Down, hero);
    EXPECT_EQ(places.HeroAttackRangeFlag->Size().y, SkillComponent::Of(hero).GetMaxAttackRange() + 10);
    point(Up, hero);
    EXPECT_FALSE(places.HeroAttackRangeDottedLine->Object().Shown());

    for (const float y : {1.f, 2.f, 3.f})
        places.MonsterPoint.emplace_back(engine::Scene::Create("Lane"))->SetPosition({0, y, 0});
    for (const float y : {1.f, 2.f, 3.f, 1.f}) EXPECT_EQ(places.GetMonsterPoint().y, y);
}

TEST(SpareEntities, ADeadHeroStandsUpAgain) {
    SkillBench game;
    HeroEntity& hero = game.Passive();
    auto& animator = *hero.GetComponent<HeroAnimatorComponent>();
    const engine::Animator& model = *hero.EntityObj->AllBelow<engine::Animator>().front();
    game.Step(0.5s);
    const engine::Task<> death = animator.SetDie();
    game.Step(0.6s);
    EXPECT_EQ(model.State(), "dead");
    const engine::Task<> revival = animator.SetRelive();
    game.Step(0.3s);
    EXPECT_TRUE(model.State() == "alive" && !revival.IsDone());
    game.Step(0.3s);
    EXPECT_TRUE(model.State() == "idle" && revival.IsDone());
    animator.SetWalk();
    EXPECT_TRUE(model.GetBool("Walk"));
}

TEST(SpareEntities, ASummonTurnsFlinchesAndAttacksSeveralTimes) {
    SummonBench game;
    SummonEntity& summon = game.Summon;
    auto& animator = *summon.GetComponent<SummonAnimatorComponent>();
    const engine::Animator& model = *summon.EntityObj->AllBelow<engine::Animator>().front();
    game.Step(1s);

    animator.SetAnimatorDir({1, 0, 0});
    EXPECT_EQ(summon.EntityObj->AllBelow<engine::Skeleton>().front()->ScaleX(), -1);
    animator.SetHit();
    EXPECT_TRUE(model.GetBool("Hit"));
    const std::chrono::duration<double> clip(animator.GetAnimDuration("attack"));
    animator.SetAttack(2);
    game.Step(1.5 * clip);
    EXPECT_EQ(model.State(), "attack");
    game.Step(clip);
    EXPECT_NE(model.State(), "attack");

    game.Entities().ReleaseAllMonsterExtBoss();
    EXPECT_TRUE(game.Entities().Monsters.empty() && game.Entities().Summons.empty());
}

TEST(SpareEntities, AMonsterStepsBackAtOnceAndStartsOver) {
    SkillBench game;
    MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 3);
    MonsterMoveComponent& move = *monster.MoveComponent;
    game.WaitUntil([&] { return move.NextPathsIdx == 2; }, "the second point");
    const Vector3 goal = move.GetCurrPoint()->Position();
    move.StepBack(20000);
    move.StopBack();
    EXPECT_NEAR(PlaneDistance(monster.Position(), goal), 2, 0.01);
    game.Step(0.1s);
    EXPECT_NEAR(PlaneDistance(monster.Position(), goal), 1.7, 0.06) << "it walks on";

    move.ChargeToPos(goal);
    EXPECT_EQ(move.MoveType(), EMoveType::Charge);
    move.BackToLastState();
    EXPECT_EQ(move.MoveType(), EMoveType::TracePosition);

    move.SetStartLocation();
    const Vector3 start = move.GetCurrPoint()->Position();
    game.WaitUntil([&] { return PlaneDistance(monster.Position(), start) < 0.2f; }, "its way back");
}

TEST(SpareEntities, ARemovedComponentIsDisposedOfOnce) {
    struct Probe : BaseComponent {
        int Disposals = 0;
        void OnDispose() override { ++Disposals; }
    };
    SkillBench game;
    HeroEntity& hero = game.Passive();
    const Probe& probe = hero.AddComponent<Probe>();
    hero.RemoveComponent<Probe>();
    hero.RemoveComponent<Probe>();
    game.Frame();
    EXPECT_EQ(std::pair(hero.GetComponent<Probe>() != nullptr, probe.Disposals), std::pair(false, 1));
}

TEST(SpareTools, ALingeringShotGrowsWithItsParticlesTwiceForEachHit) {
    ShotBench game;
    game.Row.HurtType = int(BulletHurtType::Distance);
    const std::string growing = R"(, "CircleCollider": {"Radius": 2, "IsTrigger": true}, "ParticalColliderTool": {},
        "Particles": {"Duration": 2, "StartLifetime": 2, "SizeOverLifetime": [[0, 0], [1, 1]]})";
    const std::pair<std::string, float> cases[] = {{"0.04", 0.75f}, {"1", 0.5f}};
    for (const auto& [interval, radius] : cases) {
        NewBulletGroup& gun = game.Gun(R"("ShotRetention": {"TriggerInterval": )" + interval + "}" + growing, 1);
        const auto radiusOf = [](ShotBase& shot) { return shot.Object().Get<engine::CircleCollider>()->Radius; };
        const engine::Ref<ShotBase> shot = game.Launch(gun);
        game.Step(0.75s);
        EXPECT_NEAR(radiusOf(*shot), radius, 0.06) << interval;
        shot->Discard();
        const engine::Ref<ShotBase> reused = game.Launch(gun);
        game.Step(0.04s);
        EXPECT_LT(radiusOf(*reused), 0.1f) << interval;
        reused->Discard();
    }
}

TEST(SpareTools, AssetsOfOtherModesAreLoadedAhead) {
    BattleDriver game;
    const FightPastChallengeCfg& challenge = GetRow<FightPastChallengeCfg>(1);
    EXPECT_EQ(AssetCacheManager::MonstersOf(challenge).size(), 15u);
    const int objects = engine::Scene::ObjectCount();
    PreLoadEffectAsset(challenge);
    EXPECT_GT(engine::Scene::ObjectCount(), objects);

    engine::Assets::AddBuiltIn("Maps/MonsterGroups/7.json", R"({"Id": 7, "Monsters": [{"X": 1}, {"Y": 2}]})");
    EXPECT_EQ(MonsterGroupTool::Load(7).value().Monsters.at(1).Y, 2);
}

TEST(SpareTools, LuckMovesWeightFromTheLowestQualityUpwards) {
    const int luckyConst[] = {1, 2, 3, 4, 5};
    const std::pair<int, std::vector<int>> cases[] = {
        {0, {100, 100, 100, 100, 100}}, {6, {54, 106, 112, 128, 100}}, {20, {0, 120, 140, 240, 100}}};
    for (const auto& [lucky, weights] : cases)
        for (int index = 0; index < 5; ++index)
            EXPECT_EQ(XCommonTools::GetWeight(100, lucky, {luckyConst, 5}, index), weights[size_t(index)]);
}

TEST(SpareTools, RecordsFindTheirRows) {
    TestTables tables{{"BattleStrengthen", "ID^Level\n\n1^2\n2^1\n"},
                      {"AutoChessRank",
                       "ID^AIRandomHeroWeight^AIRandomMonsterWeight^AIRandomCaptainWeight^AIStrategy\n"
                       "\n1^9;1^9;1^9;1^9;1\n2^5;1^6;1^7;1^8;1\n"}};
    Opponent opponent;
    opponent.Rank = 2;
    EXPECT_EQ((std::vector{opponent.AIRandomHeroWeight()[0][0], opponent.AIRandomMonsterWeight()[0][0],
                           opponent.AIRandomCaptainWeight()[0][0], opponent.AIStrategy()[0][0]}),
              (std::vector{5, 6, 7, 8}));
    StrengthenListData list{{FindRow<BattleStrengthenCfg>(1), FindRow<BattleStrengthenCfg>(2)}, 1};
    EXPECT_EQ(std::pair(list.GetCurrCfg()->ID, list.IsLast()), std::pair(2, false));
    list.currLv = 3;
    EXPECT_TRUE(list.IsLast() && !list.GetCurrCfg());

    EXPECT_TRUE(battle::Reward(100001, 5, false).ItemsCfg);
    EXPECT_EQ(battle::Reward(199999, 5, false).Type, LevelDropType::Items);
    EXPECT_EQ(battle::Reward(200000, 5, false).Type, LevelDropType::Battle);
}

TEST(SpareTools, AShadowHasTheColourOfItsStar) {
    const char* colours[] = {"white", "white", "blue", "purple", "orange", "white"};
    for (int star = 0; star < 6; ++star)
        EXPECT_EQ(PathConfig::GetShadowPath(star),
                  std::string("XGame/Effects/Shadow/Area_generic_") + colours[star] + ".prefab");
}

TEST(SpareTools, ATimeStampFollowsTheLocalClock) {
    engine::Loop loop(engine::Loop::Time::Virtual);
    engine::Clock::SetDeviceNow(1000, 7200);
    EXPECT_EQ(XCommonTools::GetUtcNowTimeStamp(), "8200000");
}

TEST(SpareTools, RowsBecomeLists) {
    Cells cells;
    TestTables tables{{"SkillList", "ID^SkillEffect^SkillEffectType\n\n1^4;5^1;6\n2^4^2;6\n"},
                      {"Language", "ID^Key^English\n\n1^XEquip_Special_3^Bites\n"}};
    EXPECT_EQ(AssetCacheManager::GetSkillListEffect(1), (std::vector{4, 5, 6}));
    EXPECT_EQ(AssetCacheManager::GetSkillListEffect(2), std::vector{4});

    const std::vector<KFValue> values = XCommonTools::FormatKFValue(cells.Rows({{17, 1, 5}, {17, 1}}));
    ASSERT_EQ(values.size(), 2u);
    const auto& [key, flag, value] = values[0];
    EXPECT_TRUE(key == 17 && flag == 1 && value == 5);
    const float dodge[] = {38.9f, 3.9f, 0.5f};
    const CfgArray<float> row[] = {{dodge, 3}};
    const KFValue ofFloats = XCommonTools::FormatKFValue(CfgArray<CfgArray<float>>(row, 1)).at(0);
    EXPECT_TRUE(ofFloats.key == 38 && ofFloats.flag == 3 && ofFloats.value == 0.5f);

    std::vector<std::string> texts;
    XCommonTools::AddSpecialDes({}, texts);
    XCommonTools::AddSpecialDes(cells({2, 3}), texts);
    EXPECT_EQ(texts, std::vector<std::string>{"Bites"});
    EXPECT_EQ(XCommonTools::Vector3IntToString(2, -3, 0), "2_-3_0");
    EXPECT_NEAR(Distance(XCommonTools::GetRoundRandomPos2({1, 1, 0}, 5, 1), {1, 1, 0}), 5, 1.001);
}
