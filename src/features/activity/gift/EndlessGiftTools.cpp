#include "features/activity/gift/EndlessGiftTools.h"

#include "data/blocks/EndlessGiftData.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftPrice.h"
#include "features/shop/GiftPackTool.h"
#include "framework/table/Rows.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/dialogs/Tips.h"

namespace game::EndlessGiftTools {

int GetGiftEndlessStall() { return GetData<EndlessGiftData>().Stall.Get(); }

void AddGiftEndlessStall() { ++GetData<EndlessGiftData>().Stall; }

bool CheckCanBuy(int id, bool hasHud) {
    constexpr int gatedByChain = 1;
    const auto& gift = GetRow<ShopGiftPackCfg>(id);
    if (GiftPackTool::GetResidueNum(gift) == 0) return false;
    if (gift.GiftType != gatedByChain || GetGiftEndlessStall() >= gift.Stall) return true;
    if (hasHud) SimTools::ShowStringTipHud("Common_Get_Rewards_Before");
    return false;
}

BtnState CheckEndlessGiftBtnState() {
    const OperationActivityManager& activities = OperationActivityManager::Ins();
    if (!activities.IsActivityOpen(EActivityType::EndlessGift)) return BtnState::Lock;
    const int round = activities.GetActivityInfo(EActivityType::EndlessGift).RoundID, stall = GetGiftEndlessStall();
    for (const ShopGiftPackCfg& gift : AllRows<ShopGiftPackCfg>())
        if (gift.Part == round && gift.Stall == stall && CostsNoMoney(EndlessGiftPrice(gift.Price[0])))
            return BtnState::ShowRedPonit;
    return BtnState::HideRedPoint;
}

engine::OrderedMap<int, int> GetGiftTimes(int round) {
    engine::OrderedMap<int, int> times;
    for (const ShopGiftPackCfg& gift : AllRows<ShopGiftPackCfg>())
        if (gift.Part == round) times.Set(gift.ID, PlayerManager::Ins().GetGiftTimes(gift.ID));
    return times;
}

}   // namespace game::EndlessGiftTools
