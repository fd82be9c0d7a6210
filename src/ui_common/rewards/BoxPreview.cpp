#include "ui_common/rewards/BoxPreview.h"

#include "engine/input/Input.h"
#include "engine/ui/control/List.h"
#include "framework/define/PathDF.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game::RewardTools {

CommonItemsShow RewardShow2CommonItemsShow(const RewardShow& reward) {
    return {reward.Id, reward.Icon, PathDF::Common + SimTools::GetFloorQualityBgIcon(reward.Quality), reward.Number,
            reward.Type};
}

std::vector<CommonItemsShow> RewardShowList2CommonItemsShowList(const std::vector<RewardShow>& rewards) {
    std::vector<CommonItemsShow> items;
    for (const RewardShow& reward : rewards) items.push_back(RewardShow2CommonItemsShow(reward));
    return items;
}

void ShowBoxReward(engine::UiComponent& preview, const RewardMap& rewards, TaskBoxState state,
                   const engine::UiObject& box) {
    constexpr float cellWidth = 130, margins = 20, closeButton = 90;
    auto& list = preview.Get<engine::List>("list_box_reward");
    list.ReturnAll();
    for (const CommonItemsShow& item : RewardShowList2CommonItemsShowList(CommonItemDict2RewardShowList(rewards))) {
        engine::UiComponent& cell = list.TakeItem();
        cell.Get("loader_icon").SetIcon(item.IconPath);
        cell.Get("loader_quality").SetIcon(item.BoardPath);
        cell.Get("text_num").SetTitle(CommonTools::FormatNum(item.Num));
        cell.Get("n3").SetVisible(state == TaskBoxState::Opened);
    }
    list.SetWidth(float(list.Count()) * cellWidth);
    preview.SetWidth(list.Width() + margins);

    const engine::UiComponent& parent = *preview.Parent();
    const engine::Vector2 top = parent.FromRoot(CommonTools::GetGObjCenterTop(box));
    const float left = std::min(top.x - preview.Width() / 2, parent.Width() - closeButton - preview.Width());
    preview.SetPosition(std::max(left, 0.f), top.y - preview.Height());
    preview.SetVisible(true);
}

void HideBoxRewardOnTouch(engine::UiObject& preview) {
    if (engine::Input::PointerWentDown()) preview.SetVisible(false);
}

}   // namespace game::RewardTools
