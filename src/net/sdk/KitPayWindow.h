#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"
#include "net/sdk/LocalGameServices.h"

#include <functional>

namespace game {

// Asks what shall become of a purchase that costs no real money. Arguments: the name of the good, its price as a
// double, and std::function<void(LocalGameServices::Mood)>.
class KitPayPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;   // by something else than its buttons: the purchase fails
    void Choose(LocalGameServices::Mood mood);

private:
    std::function<void(LocalGameServices::Mood)> _decide;
};

class KitPayView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("KitPayWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(std::string_view product, double price);
};

}   // namespace game
