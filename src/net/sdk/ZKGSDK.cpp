#include "net/sdk/ZKGSDK.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "net/sdk/LocalGameServices.h"

#include <algorithm>
#include <utility>

namespace game {

ZKGSDK& ZKGSDK::Ins() {
    static engine::PerRun<ZKGSDK> sdk([] { return std::make_unique<ZKGSDK>(std::make_unique<LocalGameServices>()); });
    return *sdk;
}

ZKGSDK::ZKGSDK(std::unique_ptr<GameServicesKit> kit) : _kit(std::move(kit)) {}

bool ZKGSDK::CheckInit() const {
    if (!_isInit) engine::Log(engine::LogLevel::Error, "ZKSDK未初始化");
    return _isInit;
}

void ZKGSDK::Init(std::string language, std::function<void(std::optional<SDKError>)> callback) {
    _kit->InitSDK(std::move(language), std::move(callback));
    _isInit = true;
}

void ZKGSDK::Login(std::function<void(LoginAnswer)> callback) {
    if (CheckInit()) _kit->Login(std::move(callback));
}

void ZKGSDK::Pay(const std::string& cpOrderId, std::string productId, std::string ext,
                 std::function<void(const PayCallbackParams&)> callback) {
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
    _replenishmentCallback = std::move(callback);
    if (CheckInit())
        _kit->SetReplenishmentOrderCallback([this](ReplenishmentCallbackParams order) {
            // One that was asked for twice waits once.
            if (std::ranges::find(_missedOrders, order.CPOrderId, &PaidOrder::CPOrderId) == _missedOrders.end())
                _missedOrders.push_back(std::move(order));
        });
}

void ZKGSDK::ReplenishmentOrder() {
    if (CheckInit()) _kit->ReplenishmentOrder();
}

void ZKGSDK::ShowAccountCenter(std::function<void(const AccountCenterCallbackParams&)> callback) {
    _accountCenterCallback = std::move(callback);
    if (CheckInit())
        _kit->ShowAccountCenter(
            [this](AccountCenterCallbackParams event) { _accountEvents.push_back(std::move(event)); });
}

void ZKGSDK::OnUpdate() {
    for (const PayCallbackParams& answer : std::exchange(_payResults, {})) {
        const auto open = _payCallbacks.extract(answer.CPOrderId);
        if (open.empty()) continue;
        if (open.mapped()) open.mapped()(answer);
        if (answer.Status == SDKStatusCode::Success) _kit->FinishOrder(answer.CPOrderId);
    }
    if (!_missedOrders.empty() && _replenishmentCallback) {
        const ReplenishmentCallbackParams order = std::move(_missedOrders.front());
        _missedOrders.pop_front();
        if (_replenishmentCallback(order)) _kit->FinishOrder(order.CPOrderId);
    }
    if (!_accountEvents.empty()) {
        const AccountCenterCallbackParams event = std::move(_accountEvents.front());
        _accountEvents.pop_front();
        if (_accountCenterCallback) _accountCenterCallback(event);
    }
}

}   // namespace game
