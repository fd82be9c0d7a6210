#include "net/sdk/KitPayWindow.h"

#include "engine/ui/Button.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

#include <fmt/format.h>

#include <utility>

namespace game {

using Mood = LocalGameServices::Mood;

void KitPayPresenter::OnOpened(const engine::Args& args) {
    _decide = args.at(2).Get<std::function<void(Mood)>>();
    View<KitPayView>().SetView(args.at(0).Get<std::string>().value_or(""), args.at(1).Get<double>().value_or(0));
}

void KitPayPresenter::OnClosed() {
    if (const auto decide = std::exchange(_decide, {})) decide(Mood::Fail);
}

void KitPayPresenter::Choose(Mood mood) {
    if (const auto decide = std::exchange(_decide, {})) decide(mood);
    ZaveDedi::UIMgr().HideWindow<KitPayPresenter>();
}

void KitPayView::OnCreated() {
    constexpr std::pair<const char*, Mood> buttons[] = {{"action/btn_buy", Mood::Succeed},
                                                        {"action/btn_fail", Mood::Fail},
                                                        {"action/btn_pending", Mood::Pend},
                                                        {"action/btn_later", Mood::PayLater}};
    for (const auto& [name, mood] : buttons)
        Content()->Get<engine::Button>(name).SetClick([this, mood] { Presenter<KitPayPresenter>().Choose(mood); });
}

void KitPayView::SetView(std::string_view product, double price) {
    Content()->Get("action/text_product").SetTitle(product);
    Content()->Get("action/text_price").SetTitle(fmt::format("{:.2f} USD", price));
}

}   // namespace game
