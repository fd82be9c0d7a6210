#pragma once

#include "engine/core/Callback.h"
#include "net/sdk/GameServicesKit.h"

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace game {

// The game's interface to accounts and purchases. The kit's answers reach the game from OnUpdate, once a frame: all
// purchases, one missed order and one event of the account centre.
class ZKGSDK {
public:
    static ZKGSDK& Ins();
    explicit ZKGSDK(std::unique_ptr<GameServicesKit> kit);

    void Init(std::string language, engine::Callback<void(std::optional<SDKError>)> callback);
    void SetLanguage(std::string language) { _kit->SetLanguage(std::move(language)); }
    void Login(engine::Callback<void(LoginAnswer)> callback);
    void GetDeviceId(engine::Callback<void(std::string)> callback) { _kit->GetDeviceId(std::move(callback)); }

    // An order that is still open is not started again. The answer always comes, before Init as a failure. After a
    // success the callback returns whether the player has his goods; if not, the order comes back as a missed one.
    void Pay(const std::string& cpOrderId, std::string productId, std::string ext,
             std::function<bool(const PayCallbackParams&)> callback);

    // For paid but undelivered orders. The callback returns whether it delivered the good; if not, the order is
    // reported again in a later run.
    void SetReplenishmentOrderCallback(std::function<bool(const ReplenishmentCallbackParams&)> callback);
    void ReplenishmentOrder();

    void ShowAccountCenter(engine::Callback<void(const AccountCenterCallbackParams&)> callback);

    void OnUpdate();

private:
    bool CheckInit() const;   // logs when it is too early
    void AnswerPurchases();
    void DeliverMissedOrder();
    void Deliver(const std::string& cpOrderId, const std::function<bool()>& grant);
    void FinishDelivered();
    void TellAccountEvent();

    std::unique_ptr<GameServicesKit> _kit;
    bool _isInit = false;
    std::unordered_map<std::string, std::function<bool(const PayCallbackParams&)>> _payCallbacks;
    std::deque<PayCallbackParams> _payResults;
    std::function<bool(const ReplenishmentCallbackParams&)> _replenishmentCallback;
    std::deque<ReplenishmentCallbackParams> _missedOrders;
    std::vector<std::string> _delivered;   // and not finished yet
    engine::Callback<void(const AccountCenterCallbackParams&)> _accountCenterCallback;
    std::deque<AccountCenterCallbackParams> _accountEvents;
};

}   // namespace game
