#pragma once

#include "net/sdk/SdkTypes.h"

#include <functional>

namespace game {

// Delivers purchases that were paid while the game could not hand them over. The feature that sells a good registers
// how, by MoneyTemplateCfg::ForPart.
namespace ReplenishmentHandler {

using Delivery = std::function<void(const PaidOrder& order, const OrderExtData& extData)>;

void Register(int forPart, Delivery delivery);   // the first one stays

// False when nobody can deliver it; the order is then kept for a later start.
bool Invoke(const ReplenishmentCallbackParams& order);

}   // namespace ReplenishmentHandler

}   // namespace game
