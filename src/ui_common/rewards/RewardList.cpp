#include "ui_common/rewards/RewardList.h"

#include "engine/ui/control/List.h"
#include "framework/language/Text.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <fmt/format.h>

namespace game::RewardList {

void Fill(engine::List& list, const std::vector<RewardShow>& rewards, bool clickPop) {
    list.ReturnAll();
    for (const RewardShow& reward : rewards) RewardTools::SetRewardLabel(list.TakeItem(), reward, clickPop);
}

void Fill(engine::List& list, const RewardMap& rewards) {
    std::vector<RewardShow> shows;
    for (const auto& [id, count] : rewards) shows.push_back(RewardTools::GetRewardShowById(id, count));
    Fill(list, shows);
}

void FillFromBag(engine::List& list, int bagId) { Fill(list, RewardTools::GetRewardsByBagIDNew(bagId)); }

void FillFromChest(engine::List& list, const RankBoxCfg& chest) {
    constexpr std::string_view names[] = {"R7_HeroQuality_Tip3", "R7_HeroQuality_Tip4", "R7_HeroQuality_Tip5"};
    list.ReturnAll();
    for (size_t i = 0; i < chest.BoxDes.size(); ++i) {
        if (chest.BoxDes[i] == 0) continue;
        engine::UiComponent& item = list.TakeItem();
        item.GetController("type").SetIndex(int(i) + 1);
        item.Get("text_num").SetTitle(fmt::format("x{}", chest.BoxDes[i]));
        item.Get("text_tag").SetTitle(i < std::size(names) ? Text(names[i]) : "");
    }
}

}   // namespace game::RewardList
