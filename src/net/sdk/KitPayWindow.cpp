#include "net/sdk/KitPayWindow.h"

#include "engine/core/Callback.h"
#include "framework/ui/WindowKit.h"

#include <fmt/format.h>

#include <utility>

namespace game {

using Mood = LocalGameServices::Mood;

void KitPayPresenter::Open(const std::string& product, double price, engine::Callback<void(Mood)> decide) {
    _decide = std::move(decide);
    View().SetView(product, price);
}

void KitPayPresenter::OnClosed() {
    if (const auto decide = std::exchange(_decide, {})) decide(Mood::Fail);
}

void KitPayPresenter::Choose(Mood mood) {
    if (const auto decide = std::exchange(_decide, {})) decide(mood);
    Close();
}

void KitPayView::OnCreated() {
    OnClick("action/btn_buy", &KitPayPresenter::Choose, Mood::Succeed);
    OnClick("action/btn_cancel", &KitPayPresenter::Choose, Mood::Fail);
    OnClick("action/btn_pending", &KitPayPresenter::Choose, Mood::Pend);
    OnClick("action/btn_later", &KitPayPresenter::Choose, Mood::PayLater);
}

void KitPayView::SetView(std::string_view product, double price) {
    Part("action/text_product").SetTitle(product);
    Part("action/text_price").SetTitle(fmt::format("{:.2f} USD", price));
}

}   // namespace game
