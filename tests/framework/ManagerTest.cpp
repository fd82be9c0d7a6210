/*
 * Checks the order in which managers are created and called, and that one which throws or was
 * removed does not disturb the others. The managers here write each call into the shared notes,
 * and TakeNotes gives them back as one string and empties them. Scene and day changes arrive
 * through the event manager, frames through FrameworkRun once StartGame was called.
 */
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"
#include "framework/event/EventConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/manager/MainGameManager.h"
#include "framework/scene/BaseScene.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

// Name comes from a base that depends on T, so it needs this-> to be found. A null scene is noted
// as "?".
template <class T>
class Heard : public BaseManager<T> {
public:
    void Init() override { Note(this->Name + ".Init"); }
    void OnFrame() override { Note(this->Name + ".Frame"); }
    void EnterScene(BaseScene* scene) override { Note(this->Name + ".Enter" + (scene ? scene->Name() : "?")); }
    void OnDailyChange() override { Note(this->Name + ".Day"); }
};

class TimeManager : public Heard<TimeManager> {};   // the first to be created, the last to be called
class MailManager : public Heard<MailManager> {
public:
    // Noted in the constructor to make the order of creation visible; TimeManager notes no
    // creation and is missing from that part of the expected text.
    MailManager() { Note("MailManager"); }
    void OnFrame() override { throw std::runtime_error("no letters"); }
};
class OrderManager : public Heard<OrderManager> {
public:
    OrderManager() { Note("OrderManager"); }
};

class Harbour : public BaseScene {
public:
    void ConfigScene() override { _name = "Harbour"; }
};

}   // namespace

TEST(ManagerPriority, NamesEachManagerOnce) {
    // FindManager gives one index per name. If a name stood at both 3 and 9, that index could not
    // equal both, and the test would fail.
    for (size_t i = 0; i < std::size(ManagerPriorities); ++i)
        EXPECT_EQ(FindManager(ManagerPriorities[i].Manager), int(i)) << ManagerPriorities[i].Manager;
}

TEST(GameModuleManager, CreatesInOneOrderAndCallsInAnother) {
    FrameworkRun run;
    // Registered as Order, Mail, Time, yet Mail is constructed before Order, so the order of
    // registration does not decide that of creation.
    GameModuleManager::Register<OrderManager>();
    GameModuleManager::Register<MailManager>();
    GameModuleManager::Register<TimeManager>();
    engine::Node& host = engine::Scene::Create("host");
    GameModuleManager& managers = host.Add<GameModuleManager>();
    managers.Init();
    EXPECT_EQ(TakeNotes(), "MailManager OrderManager OrderManager.Init MailManager.Init TimeManager.Init");
    EXPECT_EQ(managers.GetManager<MailManager>(), &MailManager::Ins());

    // Scenes and days are told from the beginning, frames only once the game has started.
    Harbour harbour;
    // Gives the scene its name, which the notes of EnterScene contain; without it they would end
    // in "Enter".
    harbour.ConfigScene();
    // The cast makes the event's argument a pointer to BaseScene, the type in which EnterScene
    // takes its scene.
    ZaveDedi::StrEventMgr().Notify(ZKLiteEventConfig::Scene::EnterScene, {static_cast<BaseScene*>(&harbour)});
    ZaveDedi::StrEventMgr().Notify(ZKLiteEventConfig::Time::DailyChange);
    run.Frames(1);
    EXPECT_EQ(TakeNotes(),
              "OrderManager.EnterHarbour MailManager.EnterHarbour TimeManager.EnterHarbour "
              "OrderManager.Day MailManager.Day TimeManager.Day");

    // One that fails keeps nothing from the others.
    ExpectLog("no letters");
    managers.StartGame();
    run.Frames(1);
    // MailManager threw between these two: its exception went to the log and TimeManager still had
    // its frame.
    EXPECT_EQ(TakeNotes(), "OrderManager.Frame TimeManager.Frame");

    engine::Scene::DestroyNow(&host);
    // The managers go with their host. Existing gives a pointer and can answer with null, whereas
    // Ins gives a reference.
    EXPECT_EQ(MailManager::Existing(), nullptr);
}

TEST(MainGameManager, ARemovedManagerHearsNothingMore) {
    FrameworkRun run;
    auto& managers = engine::Scene::Create("host").Add<MainGameManager>();
    managers.AddManager(TimeManager::Ins());
    managers.Init();
    managers.StartGame();
    run.Frames(1);
    EXPECT_EQ(TakeNotes(), "TimeManager.Init TimeManager.Frame");
    // MailManager was not added to this host, so there is nothing to remove and the answer is
    // false.
    EXPECT_FALSE(managers.RemoveManager<MailManager>());
    EXPECT_TRUE(managers.RemoveManager<TimeManager>());
    run.Frames(1);
    EXPECT_EQ(TakeNotes(), "");
}
