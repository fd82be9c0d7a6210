#pragma once

#include "net/sdk/SdkTypes.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A window that sells something. It only shows the result and never grants anything: the goods are delivered before
// OnPaySuccess is called. A listener that has been destroyed isn't called.
class IPayListener {
public:
    IPayListener() = default;
    IPayListener(const IPayListener&) = delete;
    virtual ~IPayListener() = default;

    virtual void OnPaySuccess(const OrderExtData& extData) = 0;
    virtual void OnPayFailure(const SDKError&) {}
    virtual void OnPayPending(const std::string& /*desc*/) {}

    std::weak_ptr<IPayListener*> Weak() const { return _self; }

private:
    const std::shared_ptr<IPayListener*> _self = std::make_shared<IPayListener*>(this);
};

// Sells goods for real money. Each paid order is delivered exactly once, immediately or at a later start:
//
//     PayTool::RegisterDelivery(GameConfig::Purchase::Type::PigBank, Delivery);   // in the Register function
//     PayTool::Pay(row.PriceId, std::to_string(row.ID), *this);   // when the player taps the price
namespace PayTool {

// Grants the goods from `extData` alone, with no window open. It must check the text, but not the price, which may have
// changed since the order. If the text is invalid it must grant nothing and return false, which is logged as an error;
// the order is kept. Afterwards PayTool calls BroadcastPayAmount, saves and reports the purchase.
using Delivery = std::function<bool(const OrderExtData& extData)>;
using OrderTest = std::function<bool(const OrderExtData& extData)>;
// For the goods with this MoneyTemplateCfg::ForPart. An order for which `mustWait` holds is kept for a later start.
void RegisterDelivery(int forPart, Delivery delivery, OrderTest mustWait = {});

// The delivery finds out from `ext` what was bought. A good without a delivery is not sold.
void Pay(int moneyTemplateCfgId, std::string ext, IPayListener& listener);

// Closes the store if it is open. For an offer that has ended: the player would pay for something else.
void CallOff();

// Sends the event that counts the good's price for tasks, and adds the price to today's total.
void BroadcastPayAmount(int moneyTemplateCfgId);

std::string PriceText(int moneyTemplateCfgId);   // "$4.99"

// Reads an ext text such as "Key;12": the numbers after the name. Empty unless the text has this name and `count`
// numbers.
std::vector<int> ReadExt(std::string_view ext, std::string_view name, size_t count);
// The same for a text without a name, such as "12" or "12;7".
std::vector<int> ReadNumbers(std::string_view ext, size_t count);

}   // namespace PayTool

}   // namespace game
