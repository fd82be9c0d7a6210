/*
 * Builds samples of the shop, its pop-up panels and the month card windows. Section and Panel
 * shorten the common cases: both prepare the player through Shopper, then Section opens the shop
 * at one module, while Panel opens the pop-up and lets a callback choose what its view shows.
 */
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/shop/MonthCardTool.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardTools.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

enum { Gold = 100001, BronzeKey = 100129, GoldKey = 100132, AnnesChips = 100327 };

// The trophies are written first, so that the shop entry is refreshed with 200 already in place.
Args Shopper() {
    GetData<PlayerDB>().CupNum = 200;
    GetData<PlayerDB>().MaxCupNum = 200;
    CityEntries::Refresh("Shop");
    SimDataManager::Ins().AddResItemList({{.Id = BronzeKey, .Num = 12}, {.Id = GoldKey, .Num = 3}}, {});
    ShopManager::Ins().ShopDataDailyReset();
    return {};
}

// The module is captured by value and passed as a plain int, the same form that the "waiting"
// sample uses.
WindowSample Section(std::string state, EShopModule section) {
    return {"Shop", std::move(state), [section] {
                Shopper();
                return Args{int(section)};
            }};
}

// `show` gets the view only when the callback runs, because the pop-up does not exist while the
// list is being built. `extraSeconds` ends up as the last value of the sample; the panels with ten
// results pass 3, the others keep 0.
WindowSample Panel(std::string state, engine::Callback<void(ShopPopView&)> show, double extraSeconds = 0) {
    return {"ShopPop",   std::move(state), Shopper, false, [show] { show(GetWindow<ShopPopPresenter>()->View()); },
            extraSeconds};
}

// Shows the first `count` of ten fixed chips, 6 of each: a count of 1 keeps only 100330. Keep the
// count at ten or below, since resize would fill up a longer list with default items.
void OpenBoxes(ShopPopView& view, size_t count) {
    std::vector<ShopPopItem> results;
    for (const int chip : {100330, 100310, 100322, 100317, 100313, 100319, 100327, 100337, 100306, 100321})
        results.push_back(GetShopPopItem(chip, 6, false));
    results.resize(count);
    view.ShowOpening(TreasureBoxType::Merge_S, results);
}

void OpenFruitBoxes(ShopPopView& view, size_t count) {
    std::vector<RewardShow> results;
    for (const int fruit : {160125, 160113, 160134, 160143, 160213, 160223, 160254, 160313, 160363, 160335})
        results.push_back(RewardTools::GetRewardShowById(fruit, 1));
    // Cuts the ten fruits to the first `count`; as in OpenBoxes, a count above ten would add
    // default entries.
    results.resize(count);
    view.ShowRewardOpening(TreasureBoxType::ATK, results);
}

}   // namespace

std::vector<WindowSample> ShopSamples() {
    return {
        Section("offers", EShopModule::ChapterGift),
        Section("boxes", EShopModule::Box),
        {"Shop", "waiting",
         [] {
             Shopper();
             // Opens one box of each type with the video currency. This follows Shopper because
             // Shopper runs the daily reset of the shop data.
             for (const TreasureBoxType type : {TreasureBoxType::Merge_Normal, TreasureBoxType::Merge_Superior})
                 ShopManager::Ins().OpenTreasureBoxes(type, 1, BoxCurrency::Video);
             return Args{int(EShopModule::Box)};
         }},
        Section("keys", EShopModule::Key),
        Section("gold", EShopModule::Gold),
        Section("daily", EShopModule::DailyShop),
        Section("chests", EShopModule::Chest),
        Panel("confirm",
              [](ShopPopView& view) {
                  view.PurchaseConfirm(RewardTools::GetRewardShowById(AnnesChips, 3), {.Id = Gold, .Num = 450}, [] {});
              }),
        Panel("chest",
              [](ShopPopView& view) { view.ChestClick(*ShopManager::GetCfgByType(ShopResType::Chest)[2], [] {}); }),
        Panel("once", [](ShopPopView& view) { OpenBoxes(view, 1); }),
        Panel(
            "ten", [](ShopPopView& view) { OpenBoxes(view, 10); }, 3),
        Panel("one_fruit", [](ShopPopView& view) { OpenFruitBoxes(view, 1); }),
        Panel(
            "ten_fruits", [](ShopPopView& view) { OpenFruitBoxes(view, 10); }, 3),
        {"ShopBoxDetail", "golden", [] { return Args{TreasureBoxType::Merge_S}; }},
        {"MonthCard", "offer", [] { return Args{}; }},
        {"AdMonthCard", "active",
         [] {
             // The card is added while the arguments are made, so the window already finds it when
             // it opens.
             MonthCardTool::AddMonthCard(MonthCardType::AD, MonthCardDurationType::Month);
             return Args{};
         }},
        {"MonthCardExchange", "short", [] { return Args{}; }},
        {"MonthCardReward", "three_days", [] { return Args{3}; }},
    };
}

}   // namespace tools
