#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game {

class GetTicketView;

// Sells tickets for diamonds or for a video, each a few times a day.
class GetTicketPresenter final : public PresenterOf<GetTicketView> {
public:
    // The first argument is unused. `callback` is called after a purchase.
    void Open(std::optional<bool>, engine::Callback<void()> callback);
    void OnBuyClick();
    void OnAdClick();

private:
    static void AdSuccess();
    void Refresh();
    void Finish();

    engine::Callback<void()> _callback;
};

class GetTicketView final : public ViewOf<GetTicketPresenter> {
public:
    void SetUIConfig() override { SetConfig("GetTicketWin", UILayer::TopWin, CacheTime::Max); }
    void OnCreated() override;
    void SetView(int price, int adsLeft, int purchasesLeft);
};

}   // namespace game
