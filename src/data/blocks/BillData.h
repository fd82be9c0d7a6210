#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

ENUM(OrderStatus, Waiting, Success, Failure, Pending)

// A purchase for real money. Times are seconds since 1970.
struct Order {
    std::string OrderId;      // ours
    std::string SDKOrderId;   // of the payment kit, once it has succeeded
    std::string GOrderId;     // of the game services, likewise
    std::string MoneyCfgId;   // its MoneyTemplateCfg row
    int64_t CreateTimestamp = 0;
    int64_t DealTimestamp = 0;   // of its success
    double Price = 0;            // that was paid
    std::string Currency;
    double CfgPrice = 0;   // in the table
    OrderStatus Status = OrderStatus::Waiting;
};
RECORD(Order, OrderId, SDKOrderId, GOrderId, MoneyCfgId, CreateTimestamp, DealTimestamp, Price, Currency, CfgPrice,
       Status)

class BillData : public DataBlock {
public:
    BillData();
    Property<int> LevelId{this, "LevelId"};   // how much the player pays: a PlayerPayLevelCfg row; 0: not known yet
    Property<int64_t> LevelChangeTime{this, "LevelChangeTime"};
    Property<engine::OrderedMap<std::string, Order>> Orders{this, "Orders"};   // by our id

    // Orders whose goods were granted, until the store has been told. Written together with the goods.
    Property<std::optional<std::vector<std::string>>> DeliveredOrders{this, "DeliveredOrders"};
};

}   // namespace game
