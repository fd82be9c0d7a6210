#pragma once

#include "engine/core/Clock.h"
#include "features/shop/pay/PayTool.h"
#include "features/task/PointBar.h"
#include "features/task/TaskList.h"
#include "framework/ui/Window.h"

#include <optional>
#include <vector>

namespace game {

class SevenDayTaskView;
struct GiftStruct;
struct ShopGiftPackCfg;

enum class SevenDayTab { Tasks, Gift };

// Which of a day's two tabs have a red dot.
struct SevenRedStruct {
    bool Task = false, Gift = false;
};

// The first week: a page for each day, with its tasks and its limited gift, and the point boxes of the whole week. Days
// count from 1.
class SevenDayTaskPresenter final : public PresenterOf<SevenDayTaskView>, public IPayListener {
public:
    void OnCreated() override;
    void Open();
    void OnUpdate(float dt) override;

    void ClickSwitchBtn(int day, SevenDayTab tab);
    void ClickDay(int day) { ClickSwitchBtn(day, _tab); }
    void ClickTab(SevenDayTab tab) { ClickSwitchBtn(_day, tab); }
    void ClickTask(int taskId);
    void ClickBox(int index);
    void OnGiftBtnClick();
    void OnPaySuccess(const OrderExtData& extData) override;

private:
    void ShowPage(bool isAnimated);
    void RefreshRed();
    void UpdateTimer();
    void SetGiftView();
    void ClickGift();
    static void UpdateGift(int giftId);

    int _day = 1;
    SevenDayTab _tab = SevenDayTab::Tasks;
    int _unlockDays = 1;
    double _nextSwitchTime = 0;
    const ShopGiftPackCfg* _curGift = nullptr;   // the one last shown
    bool _isGiftExpired = false;                 // when it was shown
    engine::Ticker _timer{0.25f, engine::Ticker::Time::Unscaled};
};

class SevenDayTaskView final : public ViewOf<SevenDayTaskPresenter> {
public:
    void SetUIConfig() override { SetConfig("SevenDayTaskWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override { _points->OnUpdate(); }

    // `reds` has an entry for each unlocked day.
    void SetSwitchBtn(int day, SevenDayTab tab, const std::vector<SevenRedStruct>& reds);
    void SetTimer(int64_t seconds);
    void SetGift(const GiftStruct& gift, bool isExpired);
    void SetGiftCountDown(int64_t seconds);

    TaskList& Tasks() { return *_tasks; }
    PointBar& Points() { return *_points; }

private:
    engine::UiComponent& DayButton(int day) const;

    engine::UiComponent* _action = nullptr;
    std::optional<TaskList> _tasks;
    std::optional<PointBar> _points;
};

}   // namespace game
