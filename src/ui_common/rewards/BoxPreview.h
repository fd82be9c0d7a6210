#pragma once

#include "framework/define/SystemDefine.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <vector>

namespace engine {
class UiComponent;
class UiObject;
}   // namespace engine

namespace game {

// A reward in the small form that the preview of a box shows. The paths are addresses of pictures.
struct CommonItemsShow {
    int ID = 0;
    std::string IconPath, BoardPath;
    int Num = 0;
    RewardType Type = RewardType::Item;
};

namespace RewardTools {

CommonItemsShow RewardShow2CommonItemsShow(const RewardShow& reward);
std::vector<CommonItemsShow> RewardShowList2CommonItemsShowList(const std::vector<RewardShow>& rewards);

// Fills a <BoxPreview> and shows it above a reward box, beside the parent's close button. An opened box has its items
// ticked.
void ShowBoxReward(engine::UiComponent& preview, const RewardMap& rewards, TaskBoxState state,
                   const engine::UiObject& box);
// Call it every frame: the next touch anywhere hides the preview.
void HideBoxRewardOnTouch(engine::UiObject& preview);

}   // namespace RewardTools

}   // namespace game
