#pragma once

#include "engine/core/Callback.h"
#include "net/sdk/GameServicesKit.h"

#include <vector>

namespace game {

// Stands in for the publisher's SDK on a desktop. The account belongs to the player of this machine, and no real money
// is used: a small window asks for the outcome of a purchase. Paid orders stay on the device until they are finished.
class LocalGameServices final : public GameServicesKit {
public:
    // How the kit answers. Tests and scripts set it beforehand.
    enum class Mood { Succeed, Fail, StaySilent, Ask, Pend, PayLater };
    struct Moods {
        Mood Init = Mood::Succeed, Login = Mood::Succeed, Pay = Mood::Ask;
        std::vector<std::string> AccountEvents = {};   // what the player does in the account centre
    };
    static Moods& Behaviour();

    LocalGameServices();

    void InitSDK(std::string language, engine::Callback<void(std::optional<SDKError>)> answer) override;
    void SetLanguage(std::string) override {}
    void Login(engine::Callback<void(LoginAnswer)> answer) override;
    void ShowAccountCenter(engine::Callback<void(AccountCenterCallbackParams)> event) override;
    void GetDeviceId(engine::Callback<void(std::string)> answer) override;
    void Pay(Purchase purchase, engine::Callback<void(PayCallbackParams)> answer) override;
    void SetReplenishmentOrderCallback(engine::Callback<void(ReplenishmentCallbackParams)> order) override;
    void ReplenishmentOrder() override;
    void FinishOrder(const std::string& cpOrderId) override;

private:
    void Settle(const Purchase& purchase, Mood mood, const engine::Callback<void(PayCallbackParams)>& answer);
    void Keep();

    std::vector<PaidOrder> _unfinished;
    engine::Callback<void(ReplenishmentCallbackParams)> _order;
};

}   // namespace game
