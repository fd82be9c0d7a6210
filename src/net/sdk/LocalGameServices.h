#pragma once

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

    void InitSDK(std::string language, std::function<void(std::optional<SDKError>)> answer) override;
    void SetLanguage(std::string) override {}
    void Login(std::function<void(LoginAnswer)> answer) override;
    void ShowAccountCenter(std::function<void(AccountCenterCallbackParams)> event) override;
    void GetDeviceId(std::function<void(std::string)> answer) override;
    void Pay(Purchase purchase, std::function<void(PayCallbackParams)> answer) override;
    void SetReplenishmentOrderCallback(std::function<void(ReplenishmentCallbackParams)> order) override;
    void ReplenishmentOrder() override;
    void FinishOrder(const std::string& cpOrderId) override;

private:
    void Settle(const Purchase& purchase, Mood mood, const std::function<void(PayCallbackParams)>& answer);
    void Keep();

    std::vector<PaidOrder> _unfinished;
    std::function<void(ReplenishmentCallbackParams)> _order;
};

}   // namespace game
