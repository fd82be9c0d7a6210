/*
 * Lets the player enter a new name and charges for it according to the number of earlier changes.
 * The view shows the price and the length of the text, and hands the text to the presenter, which
 * checks it, takes the diamonds, stores the name and closes. ChangeNameTimes in PlayerDB links the
 * steps: Cost reads it, and a successful change raises it.
 */
#include "features/system/ChangeNameWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Utf8.h"
#include "engine/ui/KeyTaps.h"
#include "engine/ui/control/TextInput.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"

namespace game {

namespace {

using GameConfig::ItemId::Diamond;

constexpr int longestName = GameConfig::PlayerConfig::NameMaxLength;   // in UTF-16 units
constexpr int renameDiamonds = GameConfig::PlayerConfig::ChangeNameDiamond;

int Cost() { return GetData<PlayerDB>().ChangeNameTimes == 0 ? 0 : renameDiamonds; }

}   // namespace

void ChangeNamePresenter::OnOpened() { View().SetView(Cost(), SimDataManager::Ins().GetResItemNum(Diamond) >= Cost()); }

void ChangeNamePresenter::OnSubmitClick(const std::string& name) {
    if (name.empty()) {
        SimTools::ShowStringTipHud("ChangeName_04");
        return;
    }
    // The diamonds are taken within this condition, after the test for an empty name, so an empty
    // name costs nothing. A free change skips TrySpend. If the player can't pay, name and counter
    // stay as they are and the window stays open.
    if (Cost() > 0 &&
        !SimDataManager::Ins().TrySpend(Diamond, Cost(), TAEvents::NewResChangeReason::ChangeNameConsume)) {
        PopUpTools::CheckResLackPop(Diamond, Cost());
        return;
    }
    PlayerDB& player = GetData<PlayerDB>();
    // Raised after the payment, because from here on Cost() returns the full price.
    ++player.ChangeNameTimes;
    player.NickName = name;
    SimTools::ShowStringTipHud("ChangeName_05");
    Close();
}

void ChangeNameView::OnCreated() {
    auto& input = Part<engine::TextInput>("action/text_input");
    input.SetMaxLength(longestName);
    input.On(engine::UiEvents::Changed, [this] { NameInputChanged(); });
    CloseOnClick("action/btn_close");
    OnClick("action/btn_change", [this, &input] { Presenter().OnSubmitClick(input.Text()); });
    engine::TapOnEnter(input, Part("action/btn_change"));
}

void ChangeNameView::SetView(int cost, bool canAfford) {
    Part("action/text_input").SetTitle("");
    // Called directly, so that the counter is right on opening even if setting the title raises no
    // Changed event.
    NameInputChanged();
    auto& button = Part<engine::UiComponent>("action/btn_change");
    button.GetController("isFree").SetIndex(cost == 0);
    button.GetController("lack").SetIndex(!canAfford);
    button.SetTitle(Text(cost == 0 ? "Common_Free" : "connect_us_5"));
    button.Get("text_num").SetTitle(std::to_string(cost));
}

void ChangeNameView::NameInputChanged() {
    // Counted in the same unit as the limit: an emoji outside the basic plane counts as 2.
    const int length = engine::Utf16Length(Part<engine::TextInput>("action/text_input").Text());
    Part("action/text_tips")
        .SetTitle(engine::Format("[color=#FF0000]{0}[/color]/{1}{2}", length, longestName, Text("ChangeName_02")));
}

}   // namespace game
