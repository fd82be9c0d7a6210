#pragma once

#include "net/sdk/SdkTypes.h"

#include <string>

namespace game {

// Reports the steps of a purchase to analytics. `goodsId` is the row of MoneyTemplateCfg.
namespace TAUtils {

void TrackRechargeGetCpOrderId(const std::string& orderId, int goodsId);   // it begins
void TrackRecharge(const PaidOrder& order, int goodsId);
void TrackRechargeOrderShipped(const PaidOrder& order, int goodsId);   // the player has his good
void TrackRechargePending(const std::string& orderId, int goodsId);
void TrackRechargeFail(const std::string& orderId, int goodsId, const SDKError& error);

}   // namespace TAUtils

}   // namespace game
