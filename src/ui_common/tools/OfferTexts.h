#pragma once

#include <string>

// Texts that every window with something to buy needs. Prices in money are PayTool::PriceText.
namespace game {

// A number for a rich text, in red if the player can't pay.
std::string RedIfShort(int number, bool isShort);
// A price for a rich text, in red if the player holds less of the item.
std::string ItemPriceText(int itemId, int count);

// How long it is until the daily offers change: "Refreshes in 7h 3m".
std::string DailyRefreshText();

}   // namespace game
