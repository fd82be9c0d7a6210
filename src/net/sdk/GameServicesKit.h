#pragma once

#include "engine/core/Callback.h"
#include "net/sdk/SdkTypes.h"

#include <string>

namespace game {

// The publisher's SDK for accounts and purchases. It answers on the main thread with the deliveries of a frame, in
// order, and never inside the starting call.
class GameServicesKit {
public:
    virtual ~GameServicesKit() = default;

    virtual void InitSDK(std::string language, engine::Callback<void(std::optional<SDKError>)> answer) = 0;
    virtual void SetLanguage(std::string language) = 0;
    virtual void Login(engine::Callback<void(LoginAnswer)> answer) = 0;
    virtual void ShowAccountCenter(engine::Callback<void(AccountCenterCallbackParams)> event) = 0;
    virtual void GetDeviceId(engine::Callback<void(std::string)> answer) = 0;

    struct Purchase {
        std::string CPOrderId, ProductId, Ext;
    };
    virtual void Pay(Purchase purchase, engine::Callback<void(PayCallbackParams)> answer) = 0;

    // Each paid but unfinished order is reported again after every ReplenishmentOrder, also in later runs.
    virtual void SetReplenishmentOrderCallback(engine::Callback<void(ReplenishmentCallbackParams)> order) = 0;
    virtual void ReplenishmentOrder() = 0;
    virtual void FinishOrder(const std::string& cpOrderId) = 0;   // the player has received his goods
};

}   // namespace game
