#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <vector>

namespace engine {
class UiComponent;
}

namespace game {

// The scrolling bar of stage rewards in the treasure hunt. The next special stage that is out of view stays pinned at
// its right end.
class TreasureStageStrip {
public:
    struct Entry {
        ActiveFindTreasureTool::Stage Stage;
        RewardShow Reward;
    };
    using OnTap = engine::Callback<void(int index, int rewardId)>;

    // Over the parts "progress_bar" and "special_item". The package supplies the component "ProgressItem".
    TreasureStageStrip(engine::UiComponent& pane, std::string package, OnTap onTap);
    TreasureStageStrip(const TreasureStageStrip&) = delete;

    void SetStageReward(std::vector<Entry> entries, float progress);   // `progress` counts in stages
    void ScrollToNext();   // to the first stage that can be claimed, or else to the first that is not reached

private:
    float Step() const;
    void RefreshSpecialItem();

    engine::UiComponent& _bar;
    engine::UiComponent& _specialItem;
    const std::string _package;
    const OnTap _onTap;
    std::vector<Entry> _entries;
    std::vector<engine::UiComponent*> _progressItems;
};

}   // namespace game
