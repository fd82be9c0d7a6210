#pragma once

#include "net/sdk/SdkTypes.h"

#include <functional>

namespace game {

// Delivers purchases that were paid while the game could not hand them over. The feature that sells a good registers
// how, by MoneyTemplateCfg::ForPart.
namespace ReplenishmentHandler {

// Returns whether it has granted the goods.
using Delivery = std::function<bool(const PaidOrder& order, const OrderExtData& extData)>;

void Register(int forPart, Delivery delivery);   // the first one stays

// `funcId` is a row of MoneyTemplateCfg. Deliver logs a warning if the seller refuses, an error if there is none.
bool CanDeliver(int funcId);
bool Deliver(const PaidOrder& order, const OrderExtData& extData);

// Completes and delivers a missed order. Returns false if it was not delivered; it is then kept for a later start.
bool Invoke(const ReplenishmentCallbackParams& order);

// Nothing in the game calls these yet.
void UnRegister(int forPart);
void Clear();

}   // namespace ReplenishmentHandler

}   // namespace game
