/*
 * Records real-money orders in BillData and derives the player's pay level from them. CreateOrder
 * stores an order, and the store's later answers find it by its id and set its status; a success
 * can also move the level. RefreshPayLevel picks a first level from the total recharged, and
 * replaces one whose time has run out. Both paths go through SetLevel, so the level and its start
 * time change together.
 */
#include "features/shop/pay/OrderManager.h"

#include "data/blocks/BillData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/text/Date.h"
#include "framework/table/Rows.h"
#include "net/sdk/SdkTypes.h"
#include "tables/MoneyTemplateCfg.h"
#include "tables/PlayerPayLevelCfg.h"
#include "ui_common/tools/CommonTools.h"

namespace game {

namespace {

BillData& Bills() { return GetData<BillData>(); }

Order* EditOrder(const std::string& orderId) {
    return Bills().Orders->Has(orderId) ? Bills().Orders.Edit().Find(orderId) : nullptr;
}

// The first level whose half-open range holds the amount, or null.
const PlayerPayLevelCfg* FindLevel(CfgArray<int> PlayerPayLevelCfg::*column, double amount) {
    // With ranges {0, 5} and {5, 20}, an amount of 5 falls in the second.
    for (const PlayerPayLevelCfg& level : AllRows<PlayerPayLevelCfg>())
        if ((level.*column)[0] <= amount && amount < (level.*column)[1]) return &level;
    return nullptr;
}

// Setting the same level again still renews the time, which restarts the days counted in
// RefreshPayLevel.
void SetLevel(int levelId) {
    Bills().LevelId = levelId;
    Bills().LevelChangeTime = CommonTools::GetUtcTimeStamp();
}

}   // namespace

std::string OrderManager::CreateOrder(int moneyTemplateCfgId) {
    Order order;
    order.OrderId = engine::NewGuid();
    order.MoneyCfgId = std::to_string(moneyTemplateCfgId);
    order.CreateTimestamp = CommonTools::GetUtcTimeStamp();
    // Kept with the order, so that the pay level follows the price at the time of ordering even if
    // the table changes before the payment.
    order.CfgPrice = GetRow<MoneyTemplateCfg>(moneyTemplateCfgId).Price;
    Bills().Orders.Edit().Set(order.OrderId, order);
    return order.OrderId;
}

bool OrderManager::OnOrderSuccess(const PaidOrder& paid) {
    Order* order = EditOrder(paid.CPOrderId);
    // A repeated success stops here and renews nothing. A failed or pending order can still
    // succeed.
    if (!order || order->Status == OrderStatus::Success) return false;
    order->SDKOrderId = paid.SDKOrderId;
    order->GOrderId = paid.GOrderId;
    order->Currency = paid.Currency;
    order->Price = paid.Price;
    order->DealTimestamp = CommonTools::GetUtcTimeStamp();
    order->Status = OrderStatus::Success;

    // The smaller ID wins: at level 3, a price in level 5's range keeps 3, and one in level 2's
    // range sets 2.
    if (const PlayerPayLevelCfg* level = FindLevel(&PlayerPayLevelCfg::PayRequire, order->CfgPrice))
        SetLevel(std::min(level->ID, Bills().LevelId.Get()));
    else
        engine::Log(engine::LogLevel::Error, "没有找到玩家付费对应的档位，请确认PlayerPayLevelCfg表配置正确");
    return true;
}

void OrderManager::OnOrderFailure(const std::string& orderId) {
    if (Order* order = EditOrder(orderId)) order->Status = OrderStatus::Failure;
}

void OrderManager::OnOrderPending(const std::string& orderId) {
    if (Order* order = EditOrder(orderId)) order->Status = OrderStatus::Pending;
}

// An ID that the table no longer has also gives null, so RefreshPayLevel then chooses a first
// level again.
const PlayerPayLevelCfg* OrderManager::GetCurrentPayLevelCfg() const {
    return Bills().LevelId == 0 ? nullptr : FindRow<PlayerPayLevelCfg>(Bills().LevelId);
}

void OrderManager::RefreshPayLevel() {
    if (const PlayerPayLevelCfg* level = GetCurrentPayLevelCfg()) {
        // LimitTime counts days: 7 ends the level 604800 seconds after it was set. Below 1 the
        // level has no end.
        const int64_t end = Bills().LevelChangeTime.Get() + int64_t(level->LimitTime) * engine::SecondsPerDay;
        if (level->LimitTime >= 1 && end < CommonTools::GetUtcTimeStamp()) SetLevel(level->LevelDown);
    } else if (const auto* first = FindLevel(&PlayerPayLevelCfg::InitLevel, GetData<PlayerDB>().RechageAmount.Get())) {
        SetLevel(first->ID);
    } else {
        engine::Log(engine::LogLevel::Error, "没有找到玩家付费对应的初始档位，请确认PlayerPayLevelCfg表配置正确");
    }
}

}   // namespace game
