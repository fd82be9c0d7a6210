#pragma once

#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Clock.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "ui_common/city/BackToMainView.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

#include <optional>

// A player in the city, on a device that keeps his data when the game is started again.
class TaskFixture : public testing::Test {
protected:
    enum Item { Gold = 100001, Diamond, Ticket, DailyPoints = 100005, WeeklyPoints, WeekPoints, BronzeKey = 100129 };
    static constexpr int Day = engine::SecondsPerDay;

    void Start() {
        game.reset();
        game.emplace(device.Path());
        game->EnterCity();
        game->Step(std::chrono::milliseconds(300));
    }
    // With tasks, the first week, the check-in and idle rewards open.
    void StartAsSailor() {
        Start();
        Reach(120);
    }
    static void Reach(int trophies) {
        Player().MaxCupNum = trophies;
        game::SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
    }
    void Pass(int seconds) {
        game::TimeManager::SetSeconds(game::TimeManager::GetCurSeconds() + seconds);
        Wait(0.3);
    }
    void Wait(double seconds) { game->Step(std::chrono::duration<double>(seconds)); }
    void CloseAll() {
        game::PopUpTools::BackToMainView();
        Wait(0.2);
    }
    void TapEntry(std::string_view id) {
        const engine::UiObject* button = game::GetWindow<game::CityPresenter>()->GetBtnByName(id);
        ASSERT_TRUE(button) << id;
        const engine::Vector2 middle = button->ToRoot({button->Width() / 2, button->Height() / 2});
        game->Tap(middle.x, middle.y);
        Wait(0.7);
    }
    // As the city's button shows it.
    static bool HasDot(std::string_view id) {
        auto* button = static_cast<engine::Button*>(game::GetWindow<game::CityPresenter>()->GetBtnByName(id));
        return button && button->GetController("status").Index() == int(game::BtnState::ShowRedPonit);
    }
    static bool IsOpen(std::string_view window) { return game::ZaveDedi::UIMgr().GetWindowWithName(window) != nullptr; }

    static game::PlayerDB& Player() { return game::GetData<game::PlayerDB>(); }
    static game::TaskManager& Tasks() { return game::TaskManager::Ins(); }
    static int Held(int item) { return game::SimDataManager::Ins().GetResItemNum(item); }
    static void Give(int item, int count) { game::SimDataManager::Ins().ChangeResItemNum(item, count, {}); }

    TempFolder device;
    std::optional<RoadDriver> game;
};
