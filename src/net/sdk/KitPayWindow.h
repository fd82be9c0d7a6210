#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"
#include "net/sdk/LocalGameServices.h"

namespace game {

class KitPayView;

// Stands in for the store: asks how a purchase should end. It costs no real money.
class KitPayPresenter final : public PresenterOf<KitPayView> {
public:
    void Open(const std::string& product, double price, engine::Callback<void(LocalGameServices::Mood)> decide);
    void OnClosed() override;   // by something else than its buttons: the purchase fails
    void Choose(LocalGameServices::Mood mood);

private:
    engine::Callback<void(LocalGameServices::Mood)> _decide;
};

class KitPayView final : public ViewOf<KitPayPresenter> {
public:
    void SetUIConfig() override { SetConfig("KitPayWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(std::string_view product, double price);
};

}   // namespace game
