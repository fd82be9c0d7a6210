/*
 * Draws the points of a task list on a progress bar and places a reward box where each one is
 * reached. Show is the entry point: it stores the type, sets the bar and then updates the boxes,
 * and the other methods rely on the type and boxes it left. GetBoxProgress gives both the fill and
 * the box positions, so the two agree. Box components are made on demand, kept in _boxList and
 * reused for later types.
 */
#include "features/task/PointBar.h"

#include "engine/core/Callback.h"
#include "engine/ui/control/ProgressBar.h"
#include "engine/ui/package/UiPackage.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/BoxPreview.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::UiComponent;

namespace {

constexpr float growSeconds = 0.5f, lastBoxScale = 1.25f;

// Builds the name from chest and lid: the last box of the weekly tasks, when available, is
// "box04_on". Boxes before the last look the same for each type, and any state other than Opened
// or Available has a closed lid.
std::string ChestPicture(SubTaskType type, bool isLast, TaskBoxState state) {
    const char* chest = !isLast ? "box05" : type == SubTaskType::SevenDayTask ? "box02" : "box04";
    const char* lid = state == TaskBoxState::Opened ? "open" : state == TaskBoxState::Available ? "on" : "close";
    return PathDF::Common + fmt::format("{}_{}", chest, lid);
}

}   // namespace

PointBar::PointBar(UiComponent& panel, std::string_view package, engine::Callback<void(int)> onBoxTap)
    : _panel(panel), _package(package), _onBoxTap(std::move(onBoxTap)) {
    // GetBoxProgress returns a share from 0 to 1, so the bar's maximum has to be 1.
    _panel.Get<engine::ProgressBar>("loader_progress").SetMax(1);
}

void PointBar::Show(SubTaskType type, bool isAnimated) {
    _type = type;
    const int points = TaskManager::GetPoints(type);
    _panel.Get("loader_active").SetIcon(RewardTools::GetRewardShowById(TaskTool::GetPointsItem(type), 0).Icon);
    _panel.Get("text_activity").SetTitle(std::to_string(points));
    // Closes a preview left open, as it may belong to another type or to a box whose state has
    // just changed.
    _panel.Get("comp_box_reward").SetVisible(false);
    auto& bar = _panel.Get<engine::ProgressBar>("loader_progress");
    if (isAnimated)
        bar.TweenValue(GetBoxProgress(type, points), growSeconds);
    else
        bar.SetValue(GetBoxProgress(type, points));
    SetActivityBox();
}

// A box that shows its item opens the item pop-up for its first reward; the others list their
// content in the panel's bubble next to the box. Show must have run before, since the box is
// looked up in _boxList.
void PointBar::ShowBoxReward(int index) {
    const TaskBox box = TaskTool::GetActivityRewards(_type).at(size_t(index));
    const RewardMap rewards = DropBag::Of(box.Drop).Roll();
    if (box.ShowsItem && !rewards.empty()) return PopUpTools::ShowPopUp(rewards.begin()->Key, false);
    RewardTools::ShowBoxReward(_panel.Get<UiComponent>("comp_box_reward"), rewards,
                               TaskManager::Ins().GetBoxStates(_type)[size_t(index)], *_boxList[size_t(index)]);
}

// The owning window has to call this on each update, or an open preview would not close on touch.
void PointBar::OnUpdate() { RewardTools::HideBoxRewardOnTouch(_panel.Get("comp_box_reward")); }

engine::Vector2 PointBar::GetBoxPos(int index) const { return CommonTools::GetGObjCenter(*_boxList.at(size_t(index))); }

engine::Vector2 PointBar::GetIconPos() const { return CommonTools::GetGObjCenter(_panel.Get("loader_active")); }

// With boxes at 20, 50 and 100 points, 35 points fill 35/100 = 0.35 of a normal bar. In the first
// week one box is reached and 15 of the 30 points to the next are there, so the result is (1 +
// 15/30) / 3 = 0.5.
float PointBar::GetBoxProgress(SubTaskType type, int points) {
    const std::vector<TaskBox> boxes = TaskTool::GetActivityRewards(type);
    if (boxes.empty()) return 0;
    if (points >= boxes.back().Activity) return 1;
    if (type != SubTaskType::SevenDayTask) return float(points) / float(boxes.back().Activity);
    // The loop needs no bound: the last box needs more than `points`, or the function would have
    // returned 1 above. For the same reason the divisor below can't be zero.
    size_t reached = 0;
    while (boxes[reached].Activity <= points) ++reached;
    const int from = reached == 0 ? 0 : boxes[reached - 1].Activity;
    return (float(reached) + float(points - from) / float(boxes[reached].Activity - from)) / float(boxes.size());
}

void PointBar::SetActivityBox() {
    const std::vector<TaskBox> boxes = TaskTool::GetActivityRewards(_type);
    const std::vector<TaskBoxState> states = TaskManager::Ins().GetBoxStates(_type);
    const engine::UiObject& bar = _panel.Get("loader_progress");
    // Boxes are kept between calls, and the new type may have fewer of them, so all are hidden
    // before the needed ones are shown.
    for (UiComponent* box : _boxList) box->SetVisible(false);
    for (size_t i = 0; i < boxes.size(); ++i) {
        const bool isLast = i + 1 == boxes.size();
        UiComponent& box = BoxAt(i);
        box.SetVisible(true);
        // Half the box's width is taken off so that its middle sits where the fill ends at exactly
        // its points. With the bar at 100, a width of 400, a progress of 0.5 and a box 80 wide, x
        // is 100 + 200 - 40 = 260.
        box.SetPosition(bar.X() + bar.Width() * GetBoxProgress(_type, boxes[i].Activity) - box.Width() / 2,
                        bar.Y() + (bar.Height() - box.Height()) / 2);
        box.SetScale(isLast ? lastBoxScale : 1);
        box.SetTitle(std::to_string(boxes[i].Activity));
        box.SetIcon(ChestPicture(_type, isLast, states[i]));
        // The pages of "state" follow the numbers of TaskBoxState, shifted by one. A change to
        // that enum must be matched in the component.
        box.GetController("state").SetIndex(int(states[i]) - 1);

        const auto items =
            boxes[i].ShowsItem ? RewardTools::GetRewardsByBagIDNew(boxes[i].Drop) : std::vector<RewardShow>();
        box.GetController("face").SetIndex(!items.empty());
        if (!items.empty()) RewardTools::SetRewardLabel(box.Get<UiComponent>("reward"), items.front(), false);

        engine::Transition& shake = box.GetTransition("shake");
        if (states[i] != TaskBoxState::Available)
            shake.Stop();
        else if (!shake.IsPlaying())
            shake.Play(-1);
    }
}

// Makes at most one box per call, so indexes must be asked for in rising order, as SetActivityBox
// does. The tap handler captures `this`, so the PointBar must not move afterwards; the windows
// build it in place with emplace.
UiComponent& PointBar::BoxAt(size_t index) {
    if (index == _boxList.size()) {
        auto& box =
            static_cast<UiComponent&>(_panel.Add(engine::UiPackage::Make(fmt::format("{}/{}", _package, BoxName))));
        box.SetName(fmt::format("box{}", index + 1));
        box.SetClick([this, index] { _onBoxTap(int(index)); });
        _boxList.push_back(&box);
    }
    return *_boxList[index];
}

}   // namespace game
