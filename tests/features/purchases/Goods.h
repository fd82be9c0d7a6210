#pragma once

#include "engine/core/Callback.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {
class UiObject;
}

// What the two purchase walks need to know about the goods of a feature. The walks restart the game, so nothing here
// may keep a table row, a window or a data block: capture ids.
namespace goods {

// A number that a purchase raises by `Amount`: an item's count, a flag, the days of a card. Goods that raise the same
// number give it the same name.
struct Gain {
    std::string Name;
    std::function<int64_t()> Read;
    int64_t Amount = 1;
};

Gain ItemGain(int itemId, int count);
std::vector<Gain> BagGains(int bagId);   // of a bag without chance; only the items that stay in the inventory count

// A good for real money.
struct PaidGood {
    int MoneyId = 0;                 // its row of MoneyTemplate
    std::string Window;              // "MonthCard" for MonthCardPresenter
    engine::Callback<void()> Open;   // puts the good on offer and opens its window. Empty: opens it without arguments
    engine::Callback<void()> Buy;    // does what a tap on its price does, usually with Click
    std::vector<Gain> Gains;
};

// A good for gold, diamonds or another item.
struct PricedGood {
    std::string Name;
    int ItemId = 0, Price = 0;
    std::string Window;
    engine::Callback<void()> Open;   // as above
    std::string Button;              // the button that pays, as GameDriver::Tap names it
    std::string Tip;                 // the key of the tip for a player who is short, if there is one
    bool ShowsLack = false;          // the lack pop-up opens for him
    std::vector<Gain> Gains;
    engine::Callback<void()> Choose = {};   // what the player does in the open window before he pays
};

// Clicks a part of an open window, also when it is covered or out of view: Click("PotatoGift", "action/btn_buy").
void Click(const std::string& window, const std::string& part);
void Click(engine::UiObject& part);
// Called with each part before it is clicked.
inline engine::Callback<void(engine::UiObject&)> BeforeClick;

// A seller's function runs in the city of a new player with 500 trophies, after each start. It may prepare what all of
// its goods need, such as a running activity. The walk buys each good once, in the order of the list, and often before
// the earlier ones are delivered. PurchaseWalkTest.cpp has the tables of these functions.
std::vector<PaidGood> ShopGoods();
std::vector<PaidGood> MonthCardGoods();
std::vector<PaidGood> ChessGoods();
std::vector<PaidGood> ActivityGoods();
std::vector<PaidGood> FirstWeekGoods();
std::vector<PaidGood> SeasonGoods();
std::vector<PaidGood> PushedGoods();
std::vector<PaidGood> DailyGiftGoods();
std::vector<PaidGood> WelcomeGoods();
std::vector<PaidGood> DormantGoods();

std::vector<PricedGood> PricedShopGoods();
std::vector<PricedGood> PricedSeasonGoods();
std::vector<PricedGood> PricedOffers();

}   // namespace goods
