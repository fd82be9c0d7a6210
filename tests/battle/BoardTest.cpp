#include "battle/board/HPAction.h"
#include "battle/board/MapDiagram.h"
#include "battle/board/MapSystem.h"
#include "battle/board/SpawnPoints.h"
#include "battle/board/TileMapRecords.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/TileConfig.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/view/XRoleDetailWindow.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/app/AppState.h"
#include "engine/app/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "support/ExpectLog.h"
#include "tables/XMapCfg.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

constexpr int Polly = 501001, Waddle = 502001, Truffles = 503001, Hoot = 504001, Fang = 505001, Mask = 509001;
constexpr int Puff = 521001, Redbeard = 601001;
constexpr ECamp Own = ECamp::Player, Enemy = ECamp::Opponent;

TileBlocks& BoardOf(BattleDriver& game, ECamp camp) { return game.Battle().GetMapSystem()->GetTileBlocksByCamp(camp); }

HeroOperateSystemBase& Operations(BattleDriver& game) { return *game.Battle().GetHeroOperateSystem(); }

// The star of each hero, in the order of the cells.
std::vector<int> Stars(BattleDriver& game, ECamp camp) {
    std::vector<int> stars;
    for (const BattleBlock* cell : BoardOf(game, camp).GetAllBlock())
        if (cell->HeroEntity) stars.push_back(cell->HeroEntity->CurStar);
    return stars;
}

bool IsMarked(const BattleBlock& cell) { return cell.TileConfig()->ImageUp->Shown(); }

// In pixels of the picture, y down.
engine::Vector2 PixelOf(const BattleBlock& cell) {
    const engine::ScreenPoint point = engine::Camera::Main()->WorldToScreen(cell.Pos.WithZ());
    return {point.x, float(engine::Screen::Height()) - point.y};
}

void TapCell(BattleDriver& game, const BattleBlock& cell) {
    game.Tap(PixelOf(cell).x, PixelOf(cell).y);
    game.Step(100ms);
}

}   // namespace

TEST(MapDiagram, APathMustReachTheCaptain) {
    for (const std::vector<std::string>& rows : std::initializer_list<std::vector<std::string>>{
             {"ooo", "#oC"}, {"#oC", "#oo"}, {"#.C", "@.#"}, {"#.C", "^~."}})
        EXPECT_THROW(MapDiagram{rows}, std::invalid_argument) << rows[0] << "/" << rows[1];
}

TEST(Maps, EveryMapHasMirroredHalvesAndAPathThatLeadsToTheCaptain) {
    BattleDriver game;
    std::set<int> seen;
    for (uint64_t seed = 1; seed < 30 && seen.size() < AllRows<XMapCfg>().size(); ++seed) {
        game.LeaveBattle();
        game.StartBattle({.Seed = seed, .Cups = 400});
        MapSystem& map = *game.Battle().GetSystem<MapSystem>();
        if (!seen.insert(map.MapID()).second) continue;
        SCOPED_TRACE(GetRow<XMapCfg>(map.MapID()).Name);

        ASSERT_EQ(BoardOf(game, Own).GetAllBlock().size(), 15u);
        for (const BattleBlock* cell : BoardOf(game, Own).GetAllBlock()) {
            EXPECT_EQ(game.Cell(Enemy, cell->Index).Pos, -cell->Pos);
            EXPECT_EQ(game.Cell(Enemy, cell->Index).Priority, cell->Priority);
        }
        const MonsterPath& path = *map.GetMovePath(Enemy, 1);
        EXPECT_EQ(path[0]->Position().Plane(), map.EnemySpawnPos());
        EXPECT_GT(engine::Distance(path[0]->Position(), path[1]->Position()), 2) << "bosses appear on the first leg";

        // Tar is poured on the home stretch, so monsters must walk through that area.
        const engine::Vector3 stretch = engine::Scene::Find("SkillPosition")->Child("101")->Position();
        const MonsterEntity& monster = game.Send(Enemy, 5210011, 1000, 4);
        float nearest = 99;
        game.WaitUntil(
            [&] {
                nearest = std::min(nearest, engine::PlaneDistance(monster.Position(), stretch));
                return game.Battle().CheckHurt(Own);
            },
            "the monster's arrival");
        EXPECT_LT(nearest, 0.2f);
        EXPECT_LT(engine::PlaneDistance(monster.Position(), XBackpackManager::GetPlayerTreasure()->Position()), 0.7f);
    }
    EXPECT_EQ(seen.size(), AllRows<XMapCfg>().size());

    game.LeaveBattle();
    game.StartBattle({.ChallengeTimes = 1, .Cups = 400});
    EXPECT_EQ(game.Battle().GetSystem<MapSystem>()->MapID(), 1) << "the first battle is always in the harbour";
    ExpectLog("没有路径7");
    EXPECT_EQ(game.Battle().GetMapSystem()->GetMovePath(Own, 7), nullptr);
}

TEST(Board, OnlyThePlayersUnlockedPairsAreMarked) {
    BattleDriver game;
    for (ECamp camp : {Own, Enemy})
        for (int cell : {200, 0, 1}) game.Place(camp, cell, Polly);
    game.Place(Own, -199, Polly, 2);
    game.Place(Own, -200, Waddle, 5);
    game.Place(Own, -201, Waddle, 5);
    TileBlocks& board = BoardOf(game, Own);

    EXPECT_EQ(board.GetSameHeroBlock(&game.Cell(Own, 200))->Index, 0);
    EXPECT_EQ(board.GetSameHeroBlock(&game.Cell(Own, 1))->Index, 200);
    for (int cell : {200, 0, 1}) EXPECT_TRUE(IsMarked(game.Cell(Own, cell)) && !IsMarked(game.Cell(Enemy, cell)));
    for (int cell : {-199, -200, -201}) EXPECT_FALSE(IsMarked(game.Cell(Own, cell)));

    game.Cell(Own, 200).HeroEntity->AttrComponent->SetValue(AttrType::Lock, {.Add = 1});
    EXPECT_FALSE(board.CanSynthesis(&game.Cell(Own, 200)));
    EXPECT_EQ(board.GetSameHeroBlock(&game.Cell(Own, 1))->Index, 0);
}

TEST(Board, ALandingCellTakesNoOtherOperationUntilItsMergeIsComplete) {
    BattleDriver game;
    for (int cell : {200, 0, 1}) game.Place(Own, cell, Polly);
    BattleBlock &landing = game.Cell(Own, 0), &third = game.Cell(Own, 1);
    HeroEntity* merged = nullptr;
    Operations(game).HeroCombine(landing, game.Cell(Own, 200), Own, true, [&](HeroEntity* hero) { merged = hero; });
    EXPECT_FALSE(game.Cell(Own, 200).IsFull());
    EXPECT_FALSE(IsMarked(third));

    Operations(game).HeroCombine(landing, third, Own, false, {});
    Operations(game).HeroCombine(third, landing, Own, false, {});
    EXPECT_FALSE(Operations(game).HeroReplace(Own, landing));
    EXPECT_EQ(Operations(game).PlaceHero(landing, {}), nullptr);
    EXPECT_EQ(Stars(game, Own), (std::vector{1, 1}));

    game.Step(250ms);
    EXPECT_EQ(Stars(game, Own), (std::vector{2, 1}));
    EXPECT_EQ(merged, landing.HeroEntity);
    EXPECT_EQ(game.Entities().GetHerosByCamp(Own).size(), 2u);
    EXPECT_EQ(PlayerManager::Ins().PlayerData().HeroCombineTimes, 1);
}

TEST(Board, AMergeIsCompletedEvenIfItsEffectIsCutShort) {
    BattleDriver game;
    for (int cell : {200, 0}) game.Place(Own, cell, Polly);
    Operations(game).HeroCombine(game.Cell(Own, 0), game.Cell(Own, 200), Own, true, {});
    EffectManager::Ins()->ReleaseAllEffect();
    game.Step(250ms);
    EXPECT_EQ(Stars(game, Own), std::vector{2});
}

TEST(Board, TheComputerMergesOntoTheBetterCellUnlessHeIsCareless) {
    BattleDriver game;
    const int corner = -197, middle = 1;   // the corner comes first among his cells
    ASSERT_LT(game.Cell(Enemy, middle).Priority, game.Cell(Enemy, corner).Priority);
    for (bool isCareless : {false, true}) {
        for (int cell : {corner, middle}) game.Place(Enemy, cell, Fang);
        Operations(game).OpponentHeroCombine(Enemy, isCareless);
        game.Step(250ms);
        EXPECT_EQ(game.Cell(Enemy, corner).IsFull(), isCareless);
        EXPECT_EQ(game.Cell(Enemy, middle).IsFull(), !isCareless);
        for (int cell : {corner, middle}) Operations(game).HeroReplace(Enemy, game.Cell(Enemy, cell));
    }
}

TEST(Board, PromotionsFollowTheirRow) {
    const struct {
        Promotion Card;
        std::vector<int> After;
    } cases[] = {
        {{Promotion::Lowest, 3, 2, Promotion::ByAmount, 1}, {3, 2, 4, 3}},
        {{Promotion::Lowest, 2, 9, Promotion::ByAmount, 3}, {5, 4, 4, 5}},
        {{Promotion::Lowest, 3, 9, Promotion::ToAmount, 3}, {3, 3, 4, 3}},
        {{Promotion::Random, 3, 3, Promotion::ByAmount, 1}, {4, 2, 5, 2}},   // never the last
    };
    BattleDriver game;
    for (const auto& [card, after] : cases) {
        for (auto [cell, star] : {std::pair(200, 3), {0, 1}, {1, 4}, {-199, 2}}) {
            Operations(game).HeroReplace(Own, game.Cell(Own, cell));
            game.Place(Own, cell, Polly, star);
        }
        Operations(game).PromoteHeroQualityLv(Own, card);
        EXPECT_EQ(Stars(game, Own), after);
    }
}

TEST(Board, TheBagHonoursExclusionsAndTheChanceOfAPair) {
    BattleDriver game;
    game.Place(Own, 0, Polly);
    game.Place(Own, 1, Waddle, 2);
    const auto drawn = [&](const HeroRoll& roll, const LineUp& bag) {
        std::set<int> ids;
        for (int draw = 0; draw < 60; ++draw)
            ids.insert(XBackpackManager::GetRandomHeroData(game.Battle(), LocalPlayerInsID, bag, roll)->Cid);
        return ids;
    };
    const LineUp crew = XBackpackManager::GetPirates(game.Battle(), Own);
    EXPECT_EQ(drawn({.ExcludeHeroId = Fang}, crew), (std::set{Polly, Waddle, Truffles}));
    EXPECT_EQ(drawn({.RepetitionProbability = 9999}, crew), std::set{Polly});
    EXPECT_EQ(drawn({.RepetitionProbability = 0}, crew), (std::set{Waddle, Truffles, Fang}));
    EXPECT_EQ(drawn({.ExcludeHeroId = crew[0]->Cid}, {crew[0]}), std::set{crew[0]->Cid});
    EXPECT_EQ(Operations(game).PlaceHero(game.Cell(Own, 200), {.HeroId = Hoot}), nullptr) << "he is not in the crew";

    // At the low ranks, the first turn brings no second pair of two stars.
    game.StartTurn();
    EXPECT_EQ(drawn({.Star = 2, .RepetitionProbability = 9999}, crew), (std::set{Polly, Truffles, Fang}));
}

TEST(Board, HootStrengthensTheCellsBesideHisOwn) {
    BattleDriver game;
    const auto bonus = [&](int cell) { return game.Cell(Own, cell).HeroEntity->GetAttValue(AttrType::DmgInc); };
    game.Place(Own, 1, Polly);
    game.Place(Own, 201, Polly);
    game.Place(Own, 0, Hoot);
    game.Place(Own, 200, Polly);
    const int weak = bonus(1);
    EXPECT_GT(weak, 0);
    EXPECT_EQ(bonus(200), weak) << "a later neighbour gets it too";
    EXPECT_EQ(bonus(201), 0) << "not across a corner";

    game.Place(Own, -199, Hoot, 5);
    EXPECT_GT(bonus(1), weak);
    Operations(game).HeroReplace(Own, game.Cell(Own, -199));
    EXPECT_EQ(bonus(1), weak);
    Operations(game).HeroReplace(Own, game.Cell(Own, 0));
    EXPECT_EQ(bonus(1), 0);
}

TEST(Board, TheCrewIsFasterWhileMaskStandsOnASentinelCell) {
    BattleDriver game({.Crew = {{Mask, Polly, Puff, Redbeard}}});
    std::vector<int> sentinels, others;
    for (const BattleBlock* cell : BoardOf(game, Own).GetAllBlock())
        (cell->IsSentinel ? sentinels : others).push_back(cell->Index);
    ASSERT_EQ(sentinels.size(), 4u);
    EXPECT_TRUE(std::ranges::none_of(BoardOf(game, Enemy).GetAllBlock(), &BattleBlock::IsSentinel));

    const HeroEntity& polly = game.Place(Own, others[0], Polly);
    game.Place(Own, others[1], Mask);
    game.Step(200ms);
    const int usual = polly.GetAttValue(AttrType::AtkSpeed);
    game.Place(Own, sentinels[0], Mask);
    game.Step(200ms);
    EXPECT_GT(polly.GetAttValue(AttrType::AtkSpeed), usual);
    Operations(game).HeroReplace(Own, game.Cell(Own, sentinels[0]));
    EXPECT_EQ(polly.GetAttValue(AttrType::AtkSpeed), usual);
}

TEST(BoardInput, ATapOpensOnlyThePlayersCellsAndShowsAPiratesReach) {
    BattleDriver game;
    game.Step(2s);
    game.Place(Own, 0, Polly);
    const auto reach = [] { return engine::Scene::Find("SkillPrefab(Clone)"); };

    TapCell(game, game.Cell(Enemy, 0));
    EXPECT_FALSE(game.Find<XRoleDetailPresenter>());
    TapCell(game, game.Cell(Own, 0));
    EXPECT_TRUE(game.Find<XRoleDetailPresenter>());
    ASSERT_TRUE(reach());
    EXPECT_EQ(reach()->Get<engine::SpriteRenderer>()->Size(), (engine::Vector2{6, 6}));

    BattleBlock& empty = game.Cell(Own, -203);
    EXPECT_TRUE(empty.TileConfig()->ImageInvite->Shown());
    TapCell(game, empty);
    EXPECT_FALSE(reach());
    game.Tap("X_RoleDetail/btn_summon");
    game.Step(200ms);
    EXPECT_TRUE(empty.IsFull());
    EXPECT_FALSE(empty.TileConfig()->ImageInvite->Shown());

    game.Side(Own).AddSilverCoin(-game.Side(Own).SilverCoin);
    game.Step(200ms);
    EXPECT_FALSE(game.Cell(Own, 1).TileConfig()->ImageInvite->Shown()) << "he can't pay";
}

TEST(BoardInput, APiratesReachVanishesWithHisWindow) {
    BattleDriver game;
    game.Step(2s);
    game.Place(Own, 0, Polly);
    TapCell(game, game.Cell(Own, 0));
    ASSERT_TRUE(engine::Scene::Find("SkillPrefab(Clone)"));
    Operations(game).HeroReplace(Own, game.Cell(Own, 0));   // as a card or a boss does
    game.Step(100ms);
    EXPECT_FALSE(game.Find<XRoleDetailPresenter>());
    EXPECT_FALSE(engine::Scene::Find("SkillPrefab(Clone)"));
}

TEST(BoardInput, AClickCountsAlsoWhileThePointerMoves) {
    BattleDriver game;
    game.Step(2s);
    for (int framesPerSecond : {30, 144}) {
        engine::detail::appState->options.FrameTime = 1.0 / framesPerSecond;
        for (const BattleBlock* cell : BoardOf(game, Own).GetAllBlock()) {
            const engine::Vector2 place = PixelOf(*cell);
            game.Play(fmt::format("drag {} {} {} {} 0.07", place.x - 20, place.y, place.x + 20, place.y + 10));
            EXPECT_TRUE(game.Find<XRoleDetailPresenter>()) << cell->Index << " at " << framesPerSecond;
            HideWindow<XRoleDetailPresenter>();
        }
    }
}

TEST(BoardInput, ADoubleClickLeavesTheButtonsOfEveryCellOpen) {
    BattleDriver game;
    game.Step(2s);
    for (const BattleBlock* cell : BoardOf(game, Own).GetAllBlock()) {
        const engine::Vector2 place = PixelOf(*cell);
        game.Play(fmt::format("tap {0} {1}\ntap {0} {1}", place.x, place.y));   // as fast as on a slow computer
        EXPECT_TRUE(game.Find<XRoleDetailPresenter>()) << cell->Index;
        HideWindow<XRoleDetailPresenter>();
        game.Step(1.1s);   // until it is destroyed
    }
}

TEST(BoardInput, OnlyDevelopersCanDragHeroes) {
    BattleDriver game;
    game.Step(2s);
    const HeroEntity &polly = game.Place(Own, 0, Polly), &fang = game.Place(Own, -199, Fang);
    const engine::Vector2 from = PixelOf(game.Cell(Own, 0)), to = PixelOf(game.Cell(Own, -199));
    for (bool canDrag : {false, true}) {
        BattleHooks::Ins().CombatCanDrag = canDrag;
        game.Play(fmt::format("drag {} {} {} {} 0.25", from.x, from.y, to.x, to.y));
        game.Step(600ms);
        EXPECT_EQ(game.Cell(Own, 0).HeroEntity, canDrag ? &fang : &polly);
        EXPECT_EQ(game.Cell(Own, -199).HeroEntity->Position().Plane(), game.Cell(Own, -199).Pos);
        EXPECT_FALSE(game.Find<XRoleDetailPresenter>());
    }
}

TEST(PathFloors, KnowTheirDirections) {
    BattleDriver game;
    std::string own, enemy;
    MapSystem& map = *game.Battle().GetSystem<MapSystem>();
    for (const TileFloor* floor : map.GetMapFloorBlocks(Own)) own += fmt::format("{} ", floor->DirectionType);
    for (const TileFloor* floor : map.GetMapFloorBlocks(Enemy)) enemy += fmt::format("{} ", floor->DirectionType);
    EXPECT_EQ(own, "Down Down Down Down DownRight Right Right Right RightUp Up Up Up Up ");
    EXPECT_EQ(enemy, "Up Up Up Up UpLeft Left Left Left LeftDown Down Down Down Down ");
}

TEST(PathFloors, SlimeSpeedsUpThoseWhoFollowAndDriesAfterItsTurns) {
    BattleDriver game;
    const TileFloor& first = *game.Battle().GetSystem<MapSystem>()->GetMapFloorBlocks(Own).front();
    game.StartTurn();
    const MonsterEntity& slick = game.Send(Enemy, 5300013);
    game.Step(2s);
    ASSERT_EQ(first.Buffs().size(), 1u);
    EXPECT_TRUE(first.Object().Child("TileFloorSpeedUpShow(Clone)/path_straight")->Shown());

    const MonsterEntity& follower = game.Send(Enemy, 5210011);
    game.Send(Enemy, 5300011);
    const int usual = follower.GetAttValue(AttrType::Speed);
    game.Step(1s);
    const int onSlime = follower.GetAttValue(AttrType::Speed);
    EXPECT_GT(onSlime, usual);
    EXPECT_EQ(first.Buffs().at(0).EffectLevel, 3) << "a weaker slug leaves it alone";
    game.Step(1s);
    EXPECT_EQ(follower.GetAttValue(AttrType::Speed), onSlime) << "the next tile's takes the place of the first's";
    EXPECT_EQ(slick.TileFloorBuffs.size(), 1u);

    game.FinishTurn();
    EXPECT_EQ(first.Buffs().size(), 1u);
    game.PlayTurn();
    EXPECT_TRUE(first.Buffs().empty());
    EXPECT_FALSE(first.Object().Child("TileFloorSpeedUpShow(Clone)/path_straight")->Shown());
}

TEST(PathFloors, AllSlimeCanBeWipedOff) {
    BattleDriver game;
    TileFloor& first = *game.Battle().GetSystem<MapSystem>()->GetMapFloorBlocks(Own).front();
    game.Send(Enemy, 5300013);
    game.WaitUntil([&] { return !first.Buffs().empty(); }, "the slime");
    first.RemoveAllTileFloorBuff();
    EXPECT_TRUE(first.Buffs().empty());
    EXPECT_FALSE(first.Object().Child("TileFloorSpeedUpShow(Clone)/path_straight")->Shown());
}

TEST(Maps, HeartsAndRowsOfPlacesCanBeLaidOut) {
    BattleDriver game;
    const MapSystem& map = *game.Battle().GetSystem<MapSystem>();
    HPAction& hearts = *map.PlayerHPAction();
    EXPECT_TRUE(map.EnemyHPAction() && map.EnemyHPAction() != &hearts);
    hearts.SetHp(2, 3, true);
    std::string shown;
    for (const auto& heart : hearts.hpSprites) shown += !heart->Object().Shown() ? '.' : heart->Enabled() ? 'o' : 'x';
    EXPECT_EQ(shown, "xoo.");
    EXPECT_TRUE(hearts.GOMiss->Shown());
    game.Step(1600ms);
    EXPECT_FALSE(hearts.GOMiss->Shown());

    SpawnPoints& places = engine::Scene::Create("Places").Add<SpawnPoints>();
    places.HeroFloor = engine::Scene::Create("Floor");
    places.GenFloors(22, {}, Own);
    ASSERT_EQ(places.GetSpawnPoint(Own).size(), 22u);
    EXPECT_EQ(places.GetSpawnPoint(Own)[21], (engine::Vector3{-0.7f, 0, 0}));
    places.GenFloors(5, {}, Own);
    EXPECT_EQ(places.GetSpawnPoint(Own).at(4), (engine::Vector3{-1.55f, -1.1f, 0}));

    places.ArenaBossPoint = engine::Scene::Create("Boss");
    places.ArenaBossPoint->SetPosition({1, 2, 0});
    EXPECT_EQ(places.GetArenaBossPoint(), (engine::Vector3{1, 2, 0}));
    EXPECT_EQ(places.GetWallPoint(), engine::Vector3()) << "it has none";
}

TEST(Maps, ACellCanShowAField) {
    BattleDriver game;
    TileConfig& cell = engine::Scene::Create("Cell").Add<TileConfig>();
    cell.ImageCultivate = engine::Scene::Create("Field");
    cell.ImageCultivate->Add<engine::SpriteRenderer>();
    ExpectLog("cultivate_2");   // there are no such pictures yet
    for (const bool isShown : {false, true}) {
        cell.SetCultivateSprite(2, isShown);
        EXPECT_EQ(cell.ImageCultivate->Shown(), isShown);
    }
}

TEST(TileMapRecords, TheFirstNodeOfAPlaceStays) {
    XTileMap layer;
    for (const XMapNode& node : {XMapNode{1, 2, -3}, {2, -3, 2}, {3, 2, -3}}) layer.AddNode(node);
    EXPECT_EQ(layer.Nodes.Keys(), (std::vector<std::string>{"2_-3_0", "-3_2_0"}));
    EXPECT_EQ(layer.Nodes.Find("2_-3_0")->Uid, 1);
}
