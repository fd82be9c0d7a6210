#include "net/sdk/ZKGSDK.h"

#include "data/blocks/BillData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/log/Debugger.h"
#include "net/sdk/LocalGameServices.h"

#include <algorithm>
#include <utility>

namespace game {

namespace {

template <class T>
T TakeFirst(std::deque<T>& queue) {
    T first = std::move(queue.front());
    queue.pop_front();
    return first;
}

}   // namespace

ZKGSDK& ZKGSDK::Ins() {
    static engine::PerRun<ZKGSDK> sdk([] { return std::make_unique<ZKGSDK>(std::make_unique<LocalGameServices>()); });
    return *sdk;
}

ZKGSDK::ZKGSDK(std::unique_ptr<GameServicesKit> kit) : _kit(std::move(kit)) {}

bool ZKGSDK::CheckInit() const {
    if (!_isInit) engine::Log(engine::LogLevel::Error, "ZKSDK未初始化");
    return _isInit;
}

void ZKGSDK::Init(std::string language, engine::Callback<void(std::optional<SDKError>)> callback) {
    _kit->InitSDK(std::move(language), std::move(callback));
    _isInit = true;
}

void ZKGSDK::Login(engine::Callback<void(LoginAnswer)> callback) {
    if (CheckInit()) _kit->Login(std::move(callback));
}

void ZKGSDK::Pay(const std::string& cpOrderId, std::string productId, std::string ext,
                 std::function<bool(const PayCallbackParams&)> callback) {
    if (!_payCallbacks.emplace(cpOrderId, std::move(callback)).second) return;
    if (CheckInit())
        return _kit->Pay({cpOrderId, std::move(productId), std::move(ext)},
                         [this](PayCallbackParams answer) { _payResults.push_back(std::move(answer)); });
    PayCallbackParams refused;
    refused.CPOrderId = cpOrderId;
    refused.Status = SDKStatusCode::Failure;
    refused.Error = SDKError{-1, "the store is not ready"};
    _payResults.push_back(std::move(refused));
}

void ZKGSDK::SetReplenishmentOrderCallback(std::function<bool(const ReplenishmentCallbackParams&)> callback) {
    Debugger::Log(LogKey::LC, "设置补单回调");
    _replenishmentCallback = std::move(callback);
    if (CheckInit())
        _kit->SetReplenishmentOrderCallback([this](ReplenishmentCallbackParams order) {
            Debugger::Log(LogKey::LC, "接收补单回调");
            // An order that is reported twice is queued once.
            if (std::ranges::find(_missedOrders, order.CPOrderId, &PaidOrder::CPOrderId) == _missedOrders.end())
                _missedOrders.push_back(std::move(order));
        });
}

void ZKGSDK::ReplenishmentOrder() {
    if (CheckInit()) _kit->ReplenishmentOrder();
}

void ZKGSDK::ShowAccountCenter(engine::Callback<void(const AccountCenterCallbackParams&)> callback) {
    _accountCenterCallback = std::move(callback);
    if (CheckInit())
        _kit->ShowAccountCenter([this](AccountCenterCallbackParams event) {
            engine::Log(engine::LogLevel::Log, "接收回调", event.EventStr);
            _accountEvents.push_back(std::move(event));
        });
}

void ZKGSDK::OnUpdate() {
    AnswerPurchases();
    DeliverMissedOrder();
    FinishDelivered();
    TellAccountEvent();
}

void ZKGSDK::AnswerPurchases() {
    for (size_t waiting = _payResults.size(); waiting > 0; --waiting) {
        const PayCallbackParams answer = TakeFirst(_payResults);
        const auto open = _payCallbacks.extract(answer.CPOrderId);
        if (open.empty() || !open.mapped()) continue;
        if (answer.Status == SDKStatusCode::Success)
            Deliver(answer.CPOrderId, [&] { return open.mapped()(answer); });
        else
            open.mapped()(answer);
    }
}

void ZKGSDK::DeliverMissedOrder() {
    if (_missedOrders.empty() || !_replenishmentCallback) return;
    const ReplenishmentCallbackParams order = TakeFirst(_missedOrders);
    const auto& delivered = GetData<BillData>().DeliveredOrders.Get();
    const bool hasGood = delivered && std::ranges::find(*delivered, order.CPOrderId) != delivered->end();
    Deliver(order.CPOrderId, [&] { return hasGood || _replenishmentCallback(order); });
}

// The receipt is written first: a delivery saves at once, and goods saved without their receipt would be delivered
// again after a crash. An exception counts as not delivered: the player has paid, so the order must come back.
void ZKGSDK::Deliver(const std::string& cpOrderId, const std::function<bool()>& grant) {
    auto& receipts = GetData<BillData>().DeliveredOrders;
    if (!receipts.Get()) receipts.Edit().emplace();
    if (std::ranges::count(*receipts.Get(), cpOrderId) == 0) receipts.Edit()->push_back(cpOrderId);
    bool isGranted = false;
    engine::CallGuarded("the delivery of a purchase", [&] { isGranted = grant(); });
    if (isGranted) return _delivered.push_back(cpOrderId);
    std::erase(*receipts.Edit(), cpOrderId);
    if (receipts.Get()->empty()) receipts.Edit().reset();
}

// The store forgets an order only when the player's good is on the disk, whatever happens to the machine before.
void ZKGSDK::FinishDelivered() {
    if (_delivered.empty() || LocalDataManager::Ins().IsWriting() || GetData<BillData>().CheckNeedSave()) return;
    auto& noted = GetData<BillData>().DeliveredOrders.Edit();
    for (const std::string& cpOrderId : std::exchange(_delivered, {})) {
        _kit->FinishOrder(cpOrderId);
        std::erase_if(_missedOrders, [&](const PaidOrder& order) { return order.CPOrderId == cpOrderId; });
        if (noted) std::erase(*noted, cpOrderId);
    }
    if (noted && noted->empty()) noted.reset();
}

void ZKGSDK::TellAccountEvent() {
    if (_accountEvents.empty()) return;
    const AccountCenterCallbackParams event = TakeFirst(_accountEvents);
    if (_accountCenterCallback) _accountCenterCallback(event);
}

}   // namespace game
