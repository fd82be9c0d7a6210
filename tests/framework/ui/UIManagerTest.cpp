#include "framework/ui/UIManager.h"

#include "engine/assets/Assets.h"
#include "engine/ui/UiRoot.h"
#include "framework/FrameworkRun.h"
#include "framework/event/EventConfig.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Args;

namespace {

// Writes down what its part of the window is told.
template <class Part>
class Heard : public Part {
public:
    void OnCreated() override { Say("created"); }
    void OnOpened() override { Say("opened"); }
    void OnClosed() override { Say("closed"); }
    void OnDestroy() override { Say("destroyed"); }

protected:
    virtual void Say(const std::string& what) = 0;
};

class MapPresenter : public Heard<PresenterOf<class MapView, class MapModel>> {
public:
    void Open(int page, std::optional<bool> isMarked) { Note("open" + std::to_string(page) + (isMarked ? "!" : "")); }

private:
    void Say(const std::string& what) override { Note("P-" + what); }
};
class MapModel : public Heard<BaseModel> {
    void Say(const std::string& what) override { Note("M-" + what); }
};
class MapView : public Heard<ViewOf<MapPresenter>> {
    void SetUIConfig() override { SetConfig("TestWin", UILayer::PopWin, CacheTime::Once); }
    // The content must still be there in every hook.
    void Say(const std::string& what) override {
        Note("V-" + what + (what == "destroyed" || Content()->Child("title") ? "" : "!"));
    }
};

static_assert(OpensWith<MapPresenter, int> && OpensWith<MapPresenter, const int&, bool>);
static_assert(!OpensWith<MapPresenter> && !OpensWith<MapPresenter, bool, int> && !OpensWith<MapPresenter, float>);
static_assert(!OpensWith<MapPresenter, int, bool, int>);

class PopUpPresenter : public PresenterOf<class PopUpView> {};
class PopUpView : public ViewOf<PopUpPresenter> {
    void SetUIConfig() override { SetConfig("TestWin", UILayer::PopWin, CacheTime::Max); }
};
class ShopPresenter : public PresenterOf<class ShopView> {};
class ShopView : public ViewOf<ShopPresenter> {
    void OnCreated() override {
        OnClick("title", [this] {
            Note("bought");
            Close();
        });
    }
    void SetUIConfig() override { SetConfig("TestWin", UILayer::PopWin, CacheTime::Max); }
};
class CurtainPresenter : public PresenterOf<class CurtainView> {};
class CurtainView : public ViewOf<CurtainPresenter> {
    void SetUIConfig() override { SetConfig("TestWin", UILayer::LoadingWin, CacheTime::Max); }
};
class EmptyPresenter : public PresenterOf<class EmptyView> {};
class EmptyView : public ViewOf<EmptyPresenter> {
    void SetUIConfig() override { SetConfig("MissingWin", UILayer::PopWin, CacheTime::Once); }
};

class UIManagerTest : public testing::Test, public FrameworkRun {
protected:
    UIManagerTest() {
        engine::Assets::AddBuiltIn("UIPackages/TestWin/TestWin.xml", R"(<package><window name="Main">
            <text name="title" text="7"/>
            <component name="ResBar" left="0" top="0" size="100 50"/>
            <component name="BottomBar" left="0" bottom="0" size="1080 176"/></window></package>)");
        UIManager::Register<MapPresenter>();
        UIManager::Register<PopUpPresenter>();
        UIManager::Register<ShopPresenter>();
        UIManager::Register<CurtainPresenter>();
        UIManager::Register<EmptyPresenter>();
    }

    UIManager& windows = ZaveDedi::UIMgr();
};

int PlaceOf(BasePersenter& presenter) { return engine::UiRoot::Get().IndexOf(presenter.View()); }

}   // namespace

TEST_F(UIManagerTest, TellsAWindowsPartsInOrder) {
    MapPresenter& map = windows.ShowWindow<MapPresenter>(7);
    EXPECT_EQ(TakeNotes(), "P-created M-created V-created");
    EXPECT_FALSE(map.GetIsLoadDone());
    Frames(3);
    EXPECT_EQ(TakeNotes(), "open7 P-opened M-opened V-opened");
    EXPECT_TRUE(map.GetIsLoadDone());

    // Open already: nobody is told.
    EXPECT_EQ(&windows.ShowWindow<MapPresenter>(8), &map);
    Frames(3);
    EXPECT_EQ(TakeNotes(), "");

    windows.HideWindow<MapPresenter>();
    EXPECT_EQ(windows.GetWindow<MapPresenter>(), nullptr);
    EXPECT_EQ(TakeNotes(), "");
    Frames(3);
    EXPECT_EQ(TakeNotes(), "P-closed M-closed V-closed");

    EXPECT_EQ(&windows.ShowWindow<MapPresenter>(9), &map);
    Frames(3);
    EXPECT_EQ(TakeNotes(), "open9 P-opened M-opened V-opened");

    windows.CleanAll();
    EXPECT_EQ(TakeNotes(), "P-closed M-closed V-closed V-destroyed M-destroyed P-destroyed");
    EXPECT_EQ(windows.GetWindow<MapPresenter>(), nullptr);
}

TEST_F(UIManagerTest, OpensAgainWhileItCloses) {
    windows.ShowWindow<MapPresenter>(1);
    windows.HideWindow<MapPresenter>();
    windows.ShowWindow<MapPresenter>(2);
    windows.ShowWindow<MapPresenter>(3);
    Frames(3);
    EXPECT_EQ(TakeNotes(),
              "P-created M-created V-created open1 P-opened M-opened V-opened P-closed M-closed V-closed "
              "open3 P-opened M-opened V-opened");
}

TEST_F(UIManagerTest, KeepsHiddenWindowsByTheirPolicy) {
    windows.ShowWindow<MapPresenter>(1);
    PopUpPresenter& popUp = windows.ShowWindow<PopUpPresenter>();
    Frames(3);
    windows.HideWindow<MapPresenter>();
    windows.HideWindow<PopUpPresenter>();
    Frames(3);
    TakeNotes();
    engine::Clock::SetTimeScale(0);
    Frames(200);
    EXPECT_EQ(TakeNotes(), "");
    engine::Clock::SetTimeScale(1);
    Frames(70);
    EXPECT_EQ(TakeNotes(), "V-destroyed M-destroyed P-destroyed");
    EXPECT_EQ(&windows.ShowWindow<PopUpPresenter>(), &popUp);
}

TEST_F(UIManagerTest, StacksLayersAndTheNewestOnTop) {
    BasePersenter& curtain = windows.ShowWindow<CurtainPresenter>();
    BasePersenter& shop = windows.ShowWindow<ShopPresenter>();
    BasePersenter& popUp = windows.ShowWindow<PopUpPresenter>();
    BasePersenter& map = windows.ShowWindow<MapPresenter>(1);
    EXPECT_EQ(map.View().Index(), 302);
    EXPECT_LT(PlaceOf(shop), PlaceOf(popUp));
    EXPECT_LT(PlaceOf(popUp), PlaceOf(map));
    EXPECT_LT(PlaceOf(map), PlaceOf(curtain));
    windows.ShowWindow<ShopPresenter>();
    EXPECT_LT(PlaceOf(map), PlaceOf(shop));
    EXPECT_LT(PlaceOf(shop), PlaceOf(curtain));
}

TEST_F(UIManagerTest, AWaitEndsWhenTheWindowClosesAndIsCancelledWhenItIsDestroyed) {
    const engine::Subscription heard = ZaveDedi::EventMgr().Add(
        ZKLiteEventConfig::CloseWindow, [](const UIEventMsg& msg) { Note(msg.Presenter ? "sent" : "?"); });
    const auto open = []() -> engine::Task<> {
        co_await ZaveDedi::UIMgr().ShowWindowAsync<PopUpPresenter>();
        Note("over");
    };
    const engine::Task<> closed = open();
    Frames(3);
    EXPECT_EQ(TakeNotes(), "");
    windows.HideWindow<PopUpPresenter>();
    Frames(3);
    EXPECT_EQ(TakeNotes(), "sent over");

    const engine::Task<> destroyed = open();
    windows.CleanAll();
    EXPECT_TRUE(destroyed.IsDone());
    EXPECT_EQ(TakeNotes(), "sent");
}

TEST_F(UIManagerTest, WhatAClosingWindowOpensGoesWithTheSceneToo) {
    windows.ShowWindow<PopUpPresenter>().View().OnCloseCallback = [this] { windows.ShowWindow<ShopPresenter>(); };
    windows.CleanAll();
    EXPECT_EQ(windows.GetWindow<ShopPresenter>(), nullptr);
    EXPECT_TRUE(windows.IsOnlyCityView());
}

// The code that waited for the first closing tidies up while the window opens again.
TEST_F(UIManagerTest, CanBeClosedAfterItWasOpenedAgainWhileItClosed) {
    const auto waitAndTidyUp = []() -> engine::Task<> {
        co_await ZaveDedi::UIMgr().ShowWindowAsync<ShopPresenter>();
        ZaveDedi::UIMgr().HideWindow<ShopPresenter>();
    };
    const engine::Task<> waiting = waitAndTidyUp();
    Frames(3);
    windows.HideWindow<ShopPresenter>();
    ShopPresenter& shop = windows.ShowWindow<ShopPresenter>();
    EXPECT_TRUE(waiting.IsDone());
    Frames(3);
    EXPECT_EQ(windows.GetWindow<ShopPresenter>(), &shop);
    shop.View().Part("title").FireClick(false);
    Frames(3);
    EXPECT_EQ(TakeNotes(), "bought");
    EXPECT_FALSE(shop.View().IsShowing());
}

TEST_F(UIManagerTest, FindsWindowsByName) {
    BasePersenter* map = windows.ShowWindowWithName("Map", {5});
    ASSERT_TRUE(map);
    EXPECT_EQ(windows.GetWindowWithName("Map"), map);
    EXPECT_EQ(windows.GetWindowWithName("Shop"), nullptr);
    EXPECT_FALSE(windows.IsOnlyCityView());
    ExpectLog("no window class PotPresenter");
    EXPECT_EQ(windows.GetWindowWithName("Pot"), nullptr);
    EXPECT_EQ(windows.ShowWindowWithName("Pot"), nullptr);
}

TEST_F(UIManagerTest, RefusesWrongArgumentsByName) {
    ExpectLog("MapPresenter was not opened: argument 0 must be int, but is bool");
    ExpectLog("argument 0 must be int, but is null");
    ExpectLog("argument 1 must be bool");
    for (const Args& args : {Args{true, 5}, Args{}, Args{5, "yes"}})
        EXPECT_EQ(windows.ShowWindowWithName("Map", args), nullptr);
    EXPECT_EQ(windows.GetWindow<MapPresenter>(), nullptr);
}

TEST_F(UIManagerTest, TakesClicksOnlyWhileItIsOpen) {
    ShopView& view = windows.ShowWindow<ShopPresenter>().View();
    const auto click = [&] { view.Part("title").FireClick(false); };
    click();
    Frames(3);
    click();
    click();   // it is closing
    Frames(3);
    EXPECT_EQ(TakeNotes(), "bought");
}

TEST_F(UIManagerTest, AWindowWithoutPackageIsEmptyAndCanBeClosed) {
    ExpectLog("no UI package \"MissingWin\"");
    engine::Completion<> closed = windows.ShowWindowAsync<EmptyPresenter>();
    Frames(3);
    EXPECT_FALSE(windows.GetWindow<EmptyPresenter>()->GetIsLoadDone());
    windows.HideWindow<EmptyPresenter>();
    EXPECT_TRUE(closed.IsOver());
    Frames(100);
    EXPECT_TRUE(windows.IsOnlyCityView());
}
