#include "ui_common/rewards/RewardList.h"

#include "engine/ui/List.h"
#include "ui_common/rewards/RewardTools.h"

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

}   // namespace game::RewardList
