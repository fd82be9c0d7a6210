#include "app/MainScene.h"

#include "app/Launcher.h"
#include "engine/scene/Scene.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/manager/MainGameManager.h"
#include "support/GameDriver.h"
#include "tests/data/PlayerFixture.h"

using namespace game;

namespace {

struct StoryHero : PlayerFixture {
    StoryHero() : PlayerFixture{{"Hero", "ID^CampType^IsShow\nint^int^int\n501001^1^1\n511999^1^1\n"}} {}
};

}   // namespace

TEST(MainScene, ItsOwnRegistryEndsWithTheScene) {
    GameDriver game;
    game.EnterCity();
    const engine::Ref<MainGameManager> managers = engine::Scene::Find("MainGameManager")->Get<MainGameManager>();
    ASSERT_TRUE(managers);
    Launcher::RestartGame();
    game.WaitUntil([&] { return !managers; }, "the new scene");
}

TEST_F(StoryHero, OnlyHeLeavesTheRoster) {
    HeroSystemManager& roster = HeroSystemManager::Ins();
    for (const int cid : {511999, 501001, 511999}) roster.AddHero(std::make_shared<HeroData>(cid, 1));
    MainScene::ClearPotatoStoryRole();
    EXPECT_FALSE(roster.FindHeroDataByCid(511999));
    EXPECT_TRUE(roster.FindHeroDataByCid(501001));
}
