#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class UiComponent;
}

// The prices and countdowns of every window with something to buy. Prices in money are PayTool::PriceText.
namespace game {

// A number for a rich text, in red if the player can't pay.
std::string RedIfShort(int number, bool isShort);
// A price for a rich text, in red if the player holds less of the item.
std::string ItemPriceText(int itemId, int count);

// These fill a PriceButton: with an item's picture and its ItemPriceText, or with a text alone.
void SetItemPrice(engine::UiComponent& button, int itemId, int count);
void SetPriceText(engine::UiComponent& button, std::string_view text);

std::string TimeLeftText(int64_t seconds);   // "Time left: 2d 5h"
// How long it is until the daily offers change: "Refreshes in 7h 3m".
std::string DailyRefreshText();

}   // namespace game
