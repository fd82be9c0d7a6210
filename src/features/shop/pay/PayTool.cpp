/*
 * Takes a purchase from the tap on a price to the delivery of the goods. Pay creates the order and
 * gives the store its id and the ext data; the answer comes back to OnAnswer, which passes a
 * success to ReplenishmentHandler. The handler stored by RegisterDelivery marks the order as paid,
 * grants the goods, counts the amount and saves. The window is told after that, through a weak
 * pointer, so it may be gone by the time the store answers.
 */
#include "features/shop/pay/PayTool.h"

#include "data/player/PlayerManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/json/JsonWriter.h"
#include "features/shop/pay/OrderManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "framework/window/WaittingWindow.h"
#include "net/sdk/KitPayWindow.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/Reporting.h"
#include "net/sdk/TAUtils.h"
#include "net/sdk/ZKGSDK.h"
#include "tables/MoneyTemplateCfg.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/dialogs/Tips.h"

#include <fmt/format.h>

#include <charconv>

namespace game::PayTool {

namespace {

// A purchase that waits for the store's answer.
struct Purchase {
    OrderExtData Ext;
    // The listener owns the shared pointer behind this, so lock() gives null once the listener is
    // destroyed.
    std::weak_ptr<IPayListener*> Listener;
};

void ShowNotice(std::string text) {
    ConfirmDialogTool::ShowConfirmDialog(
        {.Title = Text("NETWORK_PROMPT_INFO"), .Desc = std::move(text), .OnlyConfirm = true});
}

bool OnSuccess(const Purchase& purchase, const PaidOrder& order) {
    // Tracked before the delivery, so a payment is reported even when its goods have to wait.
    TAUtils::TrackRecharge(order, purchase.Ext.FuncId);
    // Without a delivery the listener hears nothing; the notice in RegisterDelivery informs the
    // player instead.
    if (!ReplenishmentHandler::Deliver(order, purchase.Ext)) return false;
    // The goods are delivered already, so an error in the window must not make the purchase fail.
    if (const auto listener = purchase.Listener.lock())
        engine::CallGuarded("a window after a purchase", [&] { (*listener)->OnPaySuccess(purchase.Ext); });
    return true;
}

void OnPending(const Purchase& purchase, const std::string& orderId, const SDKError& error) {
    OrderManager::Ins().OnOrderPending(orderId);
    TAUtils::TrackRechargePending(orderId, purchase.Ext.FuncId);
    if (const auto listener = purchase.Listener.lock()) (*listener)->OnPayPending(error.Error);
    ShowNotice(error.Error);
}

// Unlike a pending order, a failure brings up no notice here. What the player sees is up to the
// listener.
void OnFailure(const Purchase& purchase, const std::string& orderId, const SDKError& error) {
    OrderManager::Ins().OnOrderFailure(orderId);
    TAUtils::TrackRechargeFail(orderId, purchase.Ext.FuncId, error);
    if (const auto listener = purchase.Listener.lock()) (*listener)->OnPayFailure(error);
}

// Returns whether the goods were delivered.
bool OnAnswer(const Purchase& purchase, const PayCallbackParams& answer) {
    // Hides the overlay that Pay has shown, whatever the status, before a notice can appear.
    HideWindow<WaittingPresenter>();
    if (answer.Status == SDKStatusCode::Success) return OnSuccess(purchase, answer);
    if (answer.Status != SDKStatusCode::Failure) return false;
    // A failure may come without details; the default error then takes their place.
    const SDKError error = answer.Error.value_or(SDKError());
    // The store reports a pending payment as a failure with this code, so it has to be told apart
    // before the order is marked as failed.
    if (error.Code == SDKError::OnPending)
        OnPending(purchase, answer.CPOrderId, error);
    else
        OnFailure(purchase, answer.CPOrderId, error);
    return false;
}

}   // namespace

void RegisterDelivery(int forPart, Delivery delivery, OrderTest mustWait) {
    // Both functions are captured by copy, because the handler outlives this call.
    ReplenishmentHandler::Register(forPart, [=](const PaidOrder& order, const OrderExtData& extData) {
        // Marks the order before the delivery is tried. If the goods have to wait, the next report
        // finds the order already successful, so isNew is false and the notice below isn't
        // repeated.
        const bool isNew = OrderManager::Ins().OnOrderSuccess(order);
        const bool isWaiting = mustWait && mustWait(extData);
        // A waiting order is not passed to the delivery at all, and isn't logged as an error,
        // since nothing is wrong with it.
        if (isWaiting || !delivery(extData)) {
            if (!isWaiting)
                engine::Log(engine::LogLevel::Error, "invalid order for good ", extData.FuncId, ": ", extData.Ext);
            if (isNew) ShowNotice(Text("PAY_DELIVERED_LATER"));
            return false;
        }
        BroadcastPayAmount(extData.FuncId);   // before the save, so that the goods and the count are saved together
        // Saved before true is returned, which reports the order as delivered.
        ServerDataManager::Ins().SaveImmediately();
        TAUtils::TrackRechargeOrderShipped(order, extData.FuncId);
        FBSDK::LogPurchase(order.Price, order.Currency, 1, extData.FuncId);
        return true;
    });
}

void Pay(int moneyTemplateCfgId, std::string ext, IPayListener& listener) {
    // Checked before an order exists, so that nobody pays for a good that can't be delivered.
    if (!ReplenishmentHandler::CanDeliver(moneyTemplateCfgId))
        return engine::Log(engine::LogLevel::Error, "nobody delivers the good ", moneyTemplateCfgId);
    const std::string orderId = OrderManager::Ins().CreateOrder(moneyTemplateCfgId);
    const Purchase purchase{{moneyTemplateCfgId, std::move(ext)}, listener.Weak()};
    ShowWindow<WaittingPresenter>();
    TAUtils::TrackRechargeGetCpOrderId(orderId, moneyTemplateCfgId);
    // The callback copies the purchase, because the local one ends with this call while the answer
    // comes later.
    ZKGSDK::Ins().Pay(orderId, std::string(GetRow<MoneyTemplateCfg>(moneyTemplateCfgId).GoogleID),
                      engine::ToJsonText(purchase.Ext),
                      [purchase](const PayCallbackParams& answer) { return OnAnswer(purchase, answer); });
}

void CallOff() {
    if (!GetWindow<KitPayPresenter>()) return;
    HideWindow<KitPayPresenter>();
    SimTools::ShowStringTipHud("Common_End");
}

// The conversion to int cuts off the fraction, so 0.9 is added first: 498.99 becomes 499.89 and
// gives 499, and an exact 499 becomes 499.9 and gives 499 too.
void BroadcastPayAmount(int moneyTemplateCfgId) {
    // 4.99f is a little less than 4.99.
    const int cents = int(GetRow<MoneyTemplateCfg>(moneyTemplateCfgId).Price * 100 + 0.9f);
    ZaveDedi::EventMgr().Send(EventConfig::OnRecharge, {.Amount = cents});
    PlayerManager::Ins().UpdateDailyRechage(cents);
}

std::string PriceText(int moneyTemplateCfgId) {
    return fmt::format("${:.2f}", GetRow<MoneyTemplateCfg>(moneyTemplateCfgId).Price);
}

// Each turn expects a semicolon and a number. "Key;12;7" with the name "Key" and a count of 2
// gives {12, 7}. "Key2;12" gives nothing, because the name is followed by '2' instead of a
// semicolon.
std::vector<int> ReadExt(std::string_view ext, std::string_view name, size_t count) {
    if (!ext.starts_with(name)) return {};
    std::vector<int> numbers;
    const char* const end = ext.data() + ext.size();
    for (const char* at = ext.data() + name.size(); at != end;) {
        if (*at != ';') return {};
        // Parsing stops at the first character that isn't part of the number, and the next turn
        // demands a semicolon there, so "Key;12x" is rejected. "Key;" fails here for lack of
        // digits.
        const auto [next, error] = std::from_chars(at + 1, end, numbers.emplace_back());
        if (error != std::errc()) return {};
        at = next;
    }
    // A wrong count also gives an empty result, so a caller that finds it non-empty can index all
    // `count` numbers.
    return numbers.size() == count ? numbers : std::vector<int>();
}

std::vector<int> ReadNumbers(std::string_view ext, size_t count) {
    // "12;7" becomes ";12;7", which is the form that ReadExt expects after a name.
    return ReadExt(std::string(";").append(ext), {}, count);
}

}   // namespace game::PayTool
