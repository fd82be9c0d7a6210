/*
 * Runs a task for each tip, which shows a button, lets it float up, waits and puts it back in the
 * list of idle ones. A new button is made only when that list is empty.
 */
#include "ui_common/dialogs/TipHudWindow.h"

#include "engine/core/task/Wait.h"
#include "engine/ui/Relations.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/ui/WindowKit.h"

namespace game {

namespace {

constexpr float secondsOnScreen = 2, endY = 260;

}   // namespace

void TipHudPresenter::AddShowContent(Tip tip) { View().AddData(std::move(tip)); }

void TipHudView::OnCreated() {
    _template = &Part<engine::Button>("btn_tip");
    _template->SetVisible(false);
    _template->SetTouchable(false);
    _startPosY = _template->Y();
    _hiddenList.push_back(_template);
}

engine::Button& TipHudView::TakeButton() {
    if (!_hiddenList.empty()) {
        engine::Button* idle = _hiddenList.front();
        _hiddenList.erase(_hiddenList.begin());
        return *idle;
    }
    auto made = engine::UiPackage::Make("TipHudWin/Button_Tip");
    made->SetTouchable(false);
    auto& button = dynamic_cast<engine::Button&>(Content()->Add(std::move(made)));
    CopyRelations(button, *_template);
    return button;
}

void TipHudView::AddData(Tip tip) {
    if (!tip.IsReward) SoundManager::Ins().PlaySkill("Notice");   // what brought a reward is heard already
    ++_addIndex;
    engine::Button& button = TakeButton();
    // A used button is still where its last flight ended.
    button.SetPosition(_template->X(), _startPosY);
    Spawn(_life, ShowTip(&button, std::move(tip)));
}

engine::Task<> TipHudView::ShowTip(engine::Button* button, Tip tip) {
    button->GetController("state").SetIndex(tip.IsReward);
    button->SetTitle(tip.Content);
    button->SetSortingOrder(_addIndex);   // the newest is on top
    button->SetVisible(true);

    // A time of zero or less means the usual 2 seconds.
    const float seconds = tip.Time > 0 ? tip.Time : secondsOnScreen;
    TweenPosition(*button, engine::Axis::Y, endY, seconds).Unscaled();
    // Real time like the unscaled tween, so both last equally long even if the game's time is
    // stopped; 2 s become 2000 ms.
    co_await engine::DelayReal(seconds * 1000);

    button->SetVisible(false);
    button->SetSortingOrder(0);
    // Given back before the callback, so a tip added there can use it again.
    _hiddenList.push_back(button);
    if (tip.Callback) tip.Callback();
    // After two tips _addIndex is 2; the second end makes _endIndex 2 as well, and both start from
    // 0 again, which keeps the sorting orders small.
    if (++_endIndex == _addIndex) _addIndex = _endIndex = 0;
}

}   // namespace game
