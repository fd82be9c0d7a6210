/*
 * Decides for the treasure, season pass and endless gift activities what the player can take or
 * buy and how their buttons look. Progress lives in the stored data blocks, while levels and gifts
 * come from configuration. The button checks give Lock while an activity isn't running. The
 * methods that receive or buy something merely record it, so a caller has to check beforehand
 * whether it is allowed.
 */
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/ActiveFindTreasureData.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/EndlessGiftData.h"
#include "data/items/ItemsData.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftPrice.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "features/shop/GiftPackTool.h"
#include "framework/table/Rows.h"
#include "tables/SeasonPassCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/dialogs/Tips.h"

#include <algorithm>

namespace game {

using enum EActivityType;

namespace {

BtnState DotIf(bool isLit) { return isLit ? BtnState::ShowRedPonit : BtnState::HideRedPoint; }

}   // namespace

TreasureGrid& OperationActivityManager::TreasureBlocks() {
    // The grid is made at the first request and then kept until SetTreasureRewards replaces it.
    if (!_treasureRewards) SetTreasureRewards();
    return *_treasureRewards;
}

void OperationActivityManager::SetTreasureRewards() { _treasureRewards = ActiveFindTreasureTool::InitTreasureData(); }

void OperationActivityManager::ReceiveProgressReward(int index) {
    GetData<ActiveFindTreasureData>().ProgressReward.Edit().push_back(index);
}

BtnState OperationActivityManager::CheckActiveFindTreasureBtnState() const {
    // This activity never shows a red dot of its own.
    return IsActivityOpen(ActiveFindTreasure) ? BtnState::HideRedPoint : BtnState::Lock;
}

void OperationActivityManager::RefreshSeasonExp() {
    // Without this, items would be spent on levels while no season is running.
    if (CheckSeasonBtnState() == BtnState::Lock) return;
    const ActiveSeasonPassTools::Levels& levels = ActiveSeasonPassTools::GetCurSeasonCfgs();
    auto& level = GetData<ActiveSeasonPassData>().SeasonCurLv;
    // Doesn't use SimDataManager, because its event would call this function again.
    ItemsData& items = GetData<ItemsData>();
    // Need holds an item ID and the amount for the step to the next level, so the last level asks
    // for nothing. One large gain can cover several steps: 250 items at 100 a step raise the level
    // twice and leave 50.
    while (levels.Has(level.Get()) && levels.Has(level.Get() + 1)) {
        const CfgArray<int>& need = levels.Get(level.Get())->Need;
        if (items.GetNumById(need[0]) < need[1]) break;
        // The cost was taken from the level before this step, so raising the level first doesn't
        // change what is subtracted.
        ++level;
        items.SubItem(need[0], need[1], TAEvents::NewResChangeReason::ActiveSeasonPassUpgrade);
        Analytics::Track(TAEvents::SeasonPassLevel, TAParams::SeasonPassLevel{level.Get()});
    }
    RefreshReddotWithType(SeasonPass);
}

BtnState OperationActivityManager::CheckSeasonBtnState() const {
    // A running season without any configured levels is locked too.
    if (GetRemainTimeWithType(SeasonPass) < 1 || ActiveSeasonPassTools::GetCurSeasonCfgs().empty())
        return BtnState::Lock;
    return DotIf(CheckReceiveReward());
}

bool OperationActivityManager::CheckReceiveReward() const { return !ActiveSeasonPassTools::GetCanReceive().empty(); }

bool OperationActivityManager::CheckSeasonBuy(SeasonPassLevel level) const {
    return std::ranges::count(GetData<ActiveSeasonPassData>().AllBuy.Get(), int(level)) > 0;
}

void OperationActivityManager::BuySeasonPass(SeasonPassLevel level) {
    GetData<ActiveSeasonPassData>().AllBuy.Edit().push_back(int(level));
}

void OperationActivityManager::ReceiveReward(int expLv, SeasonPassLevel level) {
    // A single expLv can hold several entries, one for each pass level whose reward was taken.
    GetData<ActiveSeasonPassData>().AllReceiveRewards.Edit()[expLv].push_back(int(level));
}

int OperationActivityManager::GetGiftEndlessStall() const { return GetData<EndlessGiftData>().Stall.Get(); }

void OperationActivityManager::AddGiftEndlessStall() { ++GetData<EndlessGiftData>().Stall; }

bool OperationActivityManager::CheckCanBuy(int id, bool hasHud) const {
    constexpr int gatedByChain = 1;
    const auto& gift = GetRow<ShopGiftPackCfg>(id);
    // Comes first, so a gift with nothing left is refused without the tip below.
    if (GiftPackTool::GetResidueNum(gift) == 0) return false;
    // Only gifts of this type wait for their turn. At stall 2, those with Stall 0 to 2 can be
    // bought, and one with Stall 3 is refused.
    if (gift.GiftType != gatedByChain || GetGiftEndlessStall() >= gift.Stall) return true;
    if (hasHud) SimTools::ShowStringTipHud("Common_Get_Rewards_Before");
    return false;
}

BtnState OperationActivityManager::CheckEndlessGiftBtnState() const {
    if (!IsActivityOpen(EndlessGift)) return BtnState::Lock;
    const int round = GetActivityInfo(EndlessGift).RoundID, stall = GetGiftEndlessStall();
    // The stall must match exactly, so the red dot stands for a free gift at the player's current
    // step, not for one further along or already passed.
    for (const ShopGiftPackCfg& gift : AllRows<ShopGiftPackCfg>())
        if (gift.Part == round && gift.Stall == stall && CostsNoMoney(EndlessGiftPrice(gift.Price[0])))
            return BtnState::ShowRedPonit;
    return BtnState::HideRedPoint;
}

}   // namespace game
