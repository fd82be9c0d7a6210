/*
 * Lays out the stage rewards side by side in a scrolling bar and keeps one upcoming special reward
 * in view at its right end. SetStageReward stores the entries and rebuilds the items from them.
 * Each scroll event then runs RefreshSpecialItem, which compares the item positions with the
 * visible edge. All of this relies on item i standing for entry i and sitting at Step() * (i + 1).
 */
#include "features/activity/treasure/TreasureStageStrip.h"

#include "engine/ui/package/UiPackage.h"
#include "framework/language/Text.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game {

namespace {

constexpr float itemScale = 0.6f, itemY = 125;
constexpr float itemPivotY = 0.68f;   // puts the reward's middle on the bar
constexpr float pinMargin = 60;

// Works on a copy of the reward, so the stored entry keeps its own flags. A special stage stays
// lit until it is claimed, even before it is reached.
void FillStage(engine::UiComponent& item, const TreasureStageStrip::Entry& entry, bool clickPop) {
    RewardShow reward = entry.Reward;
    reward.Selected = reward.ShowMask = entry.Stage.IsReached && entry.Stage.IsClaimed;
    reward.ShowLight = entry.Stage.IsSpecial && !entry.Stage.IsClaimed;
    RewardTools::SetRewardLabel(item.Get<engine::UiComponent>("reward"), reward, clickPop);
    item.Get("day").SetTitle(Text("Active_05_05", entry.Stage.Loops));
    item.GetController("isRed").SetIndex(entry.Stage.CanClaim());
}

}   // namespace

TreasureStageStrip::TreasureStageStrip(engine::UiComponent& pane, std::string package, OnTap onTap)
    : _bar(pane.Get<engine::UiComponent>("progress_bar")),
      _specialItem(pane.Get<engine::UiComponent>("special_item")),
      _package(std::move(package)),
      _onTap(std::move(onTap)) {
    _bar.On(engine::UiEvents::Scroll, [this] { RefreshSpecialItem(); });
}

// Five and a half stages are in view.
float TreasureStageStrip::Step() const { return _bar.Width() * 2 / 11 + 5; }

void TreasureStageStrip::SetStageReward(std::vector<Entry> entries, float progress) {
    _entries = std::move(entries);
    // Items are reused between calls, so only the surplus is disposed of here and only missing
    // ones are made below.
    for (; _progressItems.size() > _entries.size(); _progressItems.pop_back()) _progressItems.back()->Dispose();
    for (size_t i = 0; i < _entries.size(); ++i) {
        if (i == _progressItems.size())
            _progressItems.push_back(&_bar.Add(engine::UiPackage::Make(_package, "ProgressItem")));
        engine::UiComponent& item = *_progressItems[i];
        item.SetName(fmt::format("stage_{}", i));
        item.SetPivot(0.5f, itemPivotY, true);
        item.SetScale(itemScale);
        item.SetPosition(Step() * float(i + 1), itemY);
        // The entry is looked up at the tap, not captured, so the handler reads the current reward
        // id.
        item.SetClick([this, i] { _onTap(int(i), _entries[i].Reward.Id); });
        FillStage(item, _entries[i], false);
    }
    const float length = Step() * float(_entries.size());
    _bar.Get("bg").SetWidth(length);
    // With a step of 105 and 3 stages the bar is 315 long: progress 2.5 fills 262.5, and progress
    // 4 is cut to 315.
    _bar.Get("bar").SetWidth(std::min(length, Step() * progress));
    _bar.Get("bar").SetVisible(progress > 0);
    _bar.Scroll()->SetContentSize(length + Step() / 2, _bar.Height());
    RefreshSpecialItem();
}

void TreasureStageStrip::ScrollToNext() {
    auto next = std::ranges::find_if(_entries, [](const Entry& entry) { return entry.Stage.CanClaim(); });
    if (next == _entries.end())
        next = std::ranges::find_if(_entries, [](const Entry& entry) { return !entry.Stage.IsReached; });
    // The stage's own position is one step further, so it lands one step in from the left edge.
    // For index 2 and a step of 105, the offset is 210 and the stage is at 315.
    _bar.Scroll()->SetX(Step() * float(next - _entries.begin()));
}

// Only the first special stage at or past the limit is pinned, and its item in the bar is hidden
// so that it doesn't show twice. With a width of 550 the step is 105 and the unscrolled limit 490,
// so a special fifth stage at 525 is pinned, while a fourth at 420 is not.
void TreasureStageStrip::RefreshSpecialItem() {
    const float limit = _bar.Scroll()->X() + _bar.Width() - pinMargin;
    bool hasPinned = false;
    for (size_t i = 0; i < _progressItems.size(); ++i) {
        const bool isPinned = !hasPinned && _entries[i].Stage.IsSpecial && Step() * float(i + 1) >= limit;
        _progressItems[i]->SetVisible(!isPinned);
        if (isPinned) FillStage(_specialItem, _entries[i], true);
        hasPinned |= isPinned;
    }
    _specialItem.SetVisible(hasPinned);
}

}   // namespace game
