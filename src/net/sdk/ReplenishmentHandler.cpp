#include "net/sdk/ReplenishmentHandler.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/json/Json.h"
#include "framework/log/Debugger.h"
#include "framework/table/TableManager.h"
#include "net/NetHooks.h"
#include "tables/MoneyTemplateCfg.h"

#include <unordered_map>

namespace game::ReplenishmentHandler {

using engine::Log;
using engine::LogLevel;

namespace {

engine::PerRun<std::unordered_map<int, Delivery>> deliveries;

}   // namespace

void Register(int forPart, Delivery delivery) {
    Debugger::Log(LogKey::LC, "注册 ForPart : ", forPart);
    deliveries->emplace(forPart, std::move(delivery));
}

bool Invoke(const ReplenishmentCallbackParams& order) {
    const auto ext = engine::FromJsonText<OrderExtData>(order.ExtData);
    const auto* good = ext ? TableManager::Ins().GetTableData<MoneyTemplateCfg>(ext->FuncId) : nullptr;
    const auto delivery = good ? deliveries->find(good->ForPart) : deliveries->end();
    if (delivery == deliveries->end()) {
        Log(LogLevel::Error, "a paid order can't be delivered yet: ", ext ? ext->FuncId : 0);
        return false;
    }
    Debugger::Log(LogKey::LC, "调用补单发货方法 funcId : ", ext->FuncId);
    NetHooks::Ins().OnOrderSuccess(order);
    delivery->second(order, *ext);
    NetHooks::Ins().BroadcastPayAmount(ext->FuncId);
    return true;
}

}   // namespace game::ReplenishmentHandler
