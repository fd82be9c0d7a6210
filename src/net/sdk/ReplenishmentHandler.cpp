#include "net/sdk/ReplenishmentHandler.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/json/Json.h"
#include "framework/log/Debugger.h"
#include "framework/table/TableManager.h"
#include "tables/MoneyTemplateCfg.h"

#include <unordered_map>

namespace game::ReplenishmentHandler {

using engine::Log;
using engine::LogLevel;

namespace {

engine::PerRun<std::unordered_map<int, Delivery>> deliveries;

const Delivery* FindDelivery(int funcId) {
    const auto* good = TableManager::Ins().GetTableData<MoneyTemplateCfg>(funcId);
    const auto found = good ? deliveries->find(good->ForPart) : deliveries->end();
    return found == deliveries->end() ? nullptr : &found->second;
}

}   // namespace

void Register(int forPart, Delivery delivery) {
    Debugger::Log(LogKey::LC, "注册 ForPart : ", forPart);
    deliveries->emplace(forPart, std::move(delivery));
}

bool CanDeliver(int funcId) { return FindDelivery(funcId) != nullptr; }

bool Deliver(const PaidOrder& order, const OrderExtData& extData) {
    const Delivery* delivery = FindDelivery(extData.FuncId);
    if (delivery && (*delivery)(order, extData)) return true;
    Log(delivery ? LogLevel::Warning : LogLevel::Error, "a paid order can't be delivered yet: ", extData.FuncId);
    return false;
}

bool Invoke(const ReplenishmentCallbackParams& order) {
    const OrderExtData ext = engine::FromJsonText<OrderExtData>(order.ExtData).value_or(OrderExtData());
    Debugger::Log(LogKey::LC, "调用Invoke方法 funcId : ", ext.FuncId);
    if (CanDeliver(ext.FuncId)) Debugger::Log(LogKey::LC, "调用补单发货方法 funcId : ", ext.FuncId);
    return Deliver(order, ext);
}

void UnRegister(int forPart) { deliveries->erase(forPart); }

void Clear() { deliveries->clear(); }

}   // namespace game::ReplenishmentHandler
