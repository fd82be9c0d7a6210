// Whatever a window shows of a good is what its buyer gets, at every stage of the game. The shop is walked by its own
// lists, and the other offers by those of Goods.h.
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/purchases/Goods.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "features/shop/offers/FirstRechargeWindow.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/LocalGameServices.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "support/daily/Screen.h"
#include "tables/FirstRechargeCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/ShopDayCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

using namespace game;
using namespace std::chrono_literals;
using engine::UiComponent;

namespace {

enum { Gold = 100001, Diamond = 100002 };

// A reward as a window shows it: its picture and its number.
struct Shown {
    std::string Icon, Amount;
};

std::string IconOf(const ItemsCfg& item) { return PathDF::Common + item.Icon; }

std::string Digits(std::string_view text) {
    std::string digits;
    for (const char letter : text)
        if (std::isdigit(letter)) digits += letter;
    return digits;
}

bool IsSeen(UiComponent& parent, const char* child) { return parent.Child(child) && parent.Child(child)->IsShown(); }

// What this component itself shows, if it is one of those that show a reward.
std::optional<Shown> ReadReward(UiComponent& part) {
    const auto title = [&](const char* name) { return part.Get(name).Title(); };
    if (IsSeen(part, "item_icon")) return Shown{part.Get("item_icon").Icon(), title("number")};
    if (part.Child("light") && part.Title().starts_with("x")) return Shown{part.Icon(), part.Title().substr(1)};
    if (part.Child("loader_gift")) return Shown{part.Get("loader_gift").Icon(), Digits(title("text_info"))};
    if (part.Name().starts_with("effect_") && part.Title().find(" x") != std::string::npos)
        return Shown{part.Icon(), part.Title().substr(part.Title().rfind('x') + 1)};
    if (!part.Child("text_amount") || !part.Child("text_banner")) return std::nullopt;
    const std::string amount = Digits(title("text_amount")), bonus = Digits(title("text_banner"));
    const int sum = (amount.empty() ? 1 : std::stoi(amount)) + (bonus.empty() ? 0 : std::stoi(bonus));
    return Shown{part.Icon(), CommonTools::FormatNum(sum)};
}

void Read(engine::UiObject& from, std::vector<Shown>& found) {
    auto* part = dynamic_cast<UiComponent*>(&from);
    const bool isTaskBox = part && part->FindController("face");   // of the first week, beside its gifts
    if (!part || !part->IsShown() || isTaskBox) return;
    if (const auto reward = ReadReward(*part)) return found.push_back(*reward);
    for (int i = 0; i < part->ChildCount(); ++i) Read(*part->ChildAt(i), found);
}

// The rewards that belong to a button: those on the smallest part around it that shows any.
std::vector<Shown> ReadAround(engine::UiObject& button) {
    std::vector<Shown> found;
    for (engine::UiObject* part = &button; part && found.empty(); part = part->Parent()) Read(*part, found);
    return found;
}

// A new Diamond Card also pays for today, and adds that to the present that comes with it.
std::vector<Shown> ReadCard(std::vector<Shown> present) {
    auto* window = GetWindow<MonthCardPresenter>();
    if (!window || MonthCardTool::IsMonthCardValid(MonthCardType::Diamond)) return present;
    for (const char* effect : {"action/effect_1", "action/effect_2"}) {
        const Shown daily = *ReadReward(window->View().Part<UiComponent>(effect));
        const auto same = std::ranges::find(present, daily.Icon, &Shown::Icon);
        if (same == present.end())
            present.push_back(daily);
        else
            same->Amount = std::to_string(std::stoi(same->Amount) + std::stoi(daily.Amount));
    }
    return present;
}

const HeroCfg* HeroOf(int itemId) {
    const HeroCfg* hero = HeroTool::FindHeroCfgByChipId(itemId);
    return hero ? hero : HeroTool::FindHeroCfgByCardId(itemId);
}

class PromiseWalk : public testing::TestWithParam<int> {
protected:
    void SetUp() override {
        game.emplace(device.Path());
        engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);
        // 2026-12-05, when both activities that sell something are running.
        engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, 1);
        engine::Clock::SetDeviceNow(1'796'443'200);
        game->EnterCity();
        PlayerDB& player = GetData<PlayerDB>();
        player.MaxCupNum = player.CupNum = GetParam();
        player.Lv = 50;   // no level's reward gets in between
        CityEntries::RefreshAll();
        LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
        _listening = ZaveDedi::EventMgr().Add(EventConfig::OnTaskGetItem, [this](const OnTaskItemsChanged& gain) {
            for (const ItemsStruct& item : gain.resList) _came.emplace_back(item.Id, item.Num);
        });
        goods::BeforeClick = [this](engine::UiObject& button) { _shown = ReadCard(ReadAround(button)); };
    }
    void TearDown() override { goods::BeforeClick = {}; }

    void Close(std::initializer_list<std::string_view> windows) {
        for (const std::string_view name : windows)
            if (BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(name)) window->Close();
        game->Step(0.05s);
    }
    // Buys something with `buy`, whose last click is on the good.
    void ExpectAsShown(const std::string& name, const engine::Callback<void()>& buy) {
        SCOPED_TRACE(name);
        for (const int item : {Gold, Diamond})
            SimDataManager::Ins().ChangeResItemNum(item, 100'000 - SimDataManager::Ins().GetResItemNum(item), {});
        _came.clear();
        _shown.clear();
        buy();
        game->Step(0.05s);
        EXPECT_FALSE(_came.empty()) << "nothing came";
        EXPECT_FALSE(_shown.empty()) << "nothing was shown";
        for (const Shown& reward : _shown)
            EXPECT_TRUE(TakeChest(reward) || TakeItem(reward))
                << reward.Amount << " of " << reward.Icon << " is missing";
        for (const auto& [id, count] : _came) ADD_FAILURE() << count << " of item " << id << " came unasked";
        Close({"RewardPop", "SeniorReward", "BoxReward", "ConfirmDialog"});
    }

    TempFolder device;
    std::optional<GameDriver> game;
    std::vector<Shown> _shown;
    bool _isChestSold = false;   // by itself, and not as one of many prizes

private:
    bool TakeItem(const Shown& reward) {
        // A pack of diamonds or keys, say.
        const bool hasOwnPicture = std::ranges::none_of(
            AllRows<ItemsCfg>(), [&](const ItemsCfg& item) { return IconOf(item) == reward.Icon; });
        const auto found = std::ranges::find_if(_came, [&](const auto& item) {
            return CommonTools::FormatNum(item.second) == reward.Amount &&
                   (hasOwnPicture || IconOf(GetRow<ItemsCfg>(item.first)) == reward.Icon);
        });
        if (found == _came.end()) return false;
        const HeroCfg* hero = HeroTool::FindHeroCfgByCardId(found->first);
        _came.erase(found);
        if (hero)   // the card of a hero whom he has turns into chips
            std::erase(_came, std::pair(hero->HeroToChip[0], hero->HeroToChip[1]));
        return true;
    }
    // A chest opens at once. It must hold what its preview lists, and heroes of each quality that it always has.
    bool TakeChest(const Shown& reward) {
        for (const RankBoxCfg& chest : AllRows<RankBoxCfg>()) {
            const auto gold = std::ranges::find(_came, std::pair(int(Gold), chest.NormalReward));
            if (chest.IsOpen != 1 || PathDF::Common + chest.Icon != reward.Icon || gold == _came.end()) continue;
            int chips = 0;
            std::map<int, std::set<int>> heroes;   // by quality
            for (const auto& [id, count] : _came)
                if (const HeroCfg* hero = HeroOf(id)) chips += count, heroes[hero->Quality].insert(hero->ID);
            if (chips != chest.Num) continue;
            for (size_t i = 0; i < chest.BoxDes.size(); ++i) EXPECT_GE(int(heroes[int(i) + 3].size()), chest.BoxDes[i]);
            for (const auto& [quality, rows] :
                 {std::pair(3, chest.RareNum), {4, chest.EpicNum}, {5, chest.LegendNum}}) {
                const bool isCertain =
                    !rows.empty() && std::ranges::all_of(rows, [](const auto& row) { return row[1] > 0; });
                EXPECT_FALSE(_isChestSold && isCertain && heroes[quality].empty()) << "no hero of quality " << quality;
            }
            _came.erase(gold);
            std::erase_if(_came, [](const auto& item) { return HeroOf(item.first); });
            return true;
        }
        return false;
    }

    std::vector<std::pair<int, int>> _came;   // items and their counts
    engine::Subscription _listening;
};

}   // namespace

TEST_P(PromiseWalk, TheShopGivesWhatItShows) {
    _isChestSold = true;
    ShowWindow<ShopPresenter>();
    game->Step(0.5s);
    ShopView& shop = GetWindow<ShopPresenter>()->View();
    // Most goods ask before they take their price.
    const auto buy = [&](const std::string& path) {
        ExpectAsShown(path, [&] {
            goods::Click("Shop", "com_shop/" + path);
            ShopPopView& pop = GetWindow<ShopPopPresenter>()->View();
            for (const char* panel : {"com_firm", "com_box_pop"}) {
                if (!pop.Part(panel).IsVisible()) continue;
                game->Step(0.5s);
                pop.Part(std::string(panel) + "/act/btn_confirm").FireClick();
            }
        });
    };
    for (const char* stall : {"com_gold", "com_key", "com_diamond", "com_chest"})
        for (int i = 0; i < shop.Part<engine::List>(fmt::format("com_shop/{}/list", stall)).Count(); ++i)
            buy(fmt::format("{}/list/good{}", stall, i));
    for (const ShopDayCfg& row : AllRows<ShopDayCfg>()) {
        const auto type = EDailyShopType(row.ShopCategory);
        if (!ShopManager::Ins().GetShopLockType(row.ShopType)) continue;
        const int place = row.CurrencyType == 0 && type == EDailyShopType::DailyShop ? 0 : 1;
        const RewardMap good = DropBag::Of(row.ShopGoods).Roll();
        GetData<ShopData>().UpdateGoods(place, {row.ID, {{.Id = good.begin()->Key, .Number = good.begin()->Value}}, 10},
                                        type);
        GetWindow<ShopPresenter>()->Refresh();
        SCOPED_TRACE(row.ID);
        buy(fmt::format("{}/list/good{}", type == EDailyShopType::DailyShop ? "com_daily_goods" : "com_daily_gift",
                        place));
    }
    for (const GiftStruct& gift : GiftPackTool::GetEnableGiftsByType(EGiftType::ChapterGift))
        buy(fmt::format("com_chapter_gift/list_gift/gift{}/btn_buy", gift.Id));
}

TEST_P(PromiseWalk, OffersAndCardsGiveWhatTheyShow) {
    for (const auto seller : {goods::MonthCardGoods, goods::ChessGoods, goods::PushedGoods, goods::DailyGiftGoods,
                              goods::FirstWeekGoods, goods::WelcomeGoods, goods::ActivityGoods})
        for (const goods::PaidGood& good : seller()) {
            // These only open the way to rewards, which the next test claims.
            if (good.Window == "FirstRecharge" || good.Window == "ActiveSeasonPass") continue;
            if (good.Open)
                good.Open();
            else
                ZaveDedi::UIMgr().ShowWindowWithName(good.Window);
            game->Step(0.5s);
            ExpectAsShown(fmt::format("{} {}", good.Window, good.MoneyId), good.Buy);
            Close({good.Window});
        }
}

TEST_P(PromiseWalk, PacksAndPassesPayWhatTheyShow) {
    const auto claimAll = [this](const std::string& window) {
        game->Step(0.5s);
        int claimed = 0;
        const auto isReady = [](engine::UiObject& part) { return screen::IsOnPage(part, "state", "ready"); };
        ASSERT_TRUE(screen::IsOpen(window)) << screen::OpenWindows();
        auto& levels = static_cast<engine::List&>(*screen::Find(window + "/list"));
        for (int level = 0; level < levels.Count(); ++level) {
            levels.ScrollTo(level);
            game->Step(0.1s);
            while (engine::UiObject* reward = screen::FindBelow(window + "/list", isReady))
                ExpectAsShown(fmt::format("{}, reward {}", window, ++claimed), [&] {
                    _shown = ReadAround(*reward->Parent());   // a tap on one takes the level's others as well
                    reward->FireClick();
                });
        }
        EXPECT_GE(claimed, levels.Count());
        Close({window});
    };
    OperationActivityManager& activities = OperationActivityManager::Ins();
    activities.UpdateAllOperationActivites();
    for (const auto track : {SeasonPassLevel::SeasonPassBase, SeasonPassLevel::SeasonPassPremium})
        ActiveSeasonPassTools::BuySeasonPass(track);
    GetData<ActiveSeasonPassData>().SeasonCurLv = 20;
    activities.EnterActivityWithType(EActivityType::SeasonPass);
    if (GetParam() >= 200) claimAll("ActiveSeasonPass");   // festivals need 200 trophies
    if (SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::ArenaSeasonPass)) {
        ArenaSeasonPassManager::Ins().CheckSeasonOpen();
        GetData<ArenaSeasonPassData>().AllBuy = {int(ArenaSeasonPassLevel::SeasonPassBase)};
        GetData<ArenaSeasonPassData>().SeasonCurLv = 30;
        ZaveDedi::UIMgr().ShowWindowWithName("ArenaSeasonPass");
        claimAll("ArenaSeasonPass");
    }

    const auto packs = AllRows<FirstRechargeCfg>();
    for (const FirstRechargeCfg& pack : packs)
        FirstRechargePresenter::Delivery({pack.MoneyTemplateId, std::to_string(pack.ID)});
    for (int day = 0; day < int(packs[0].Reward.size()); ++day) {
        ShowWindow<FirstRechargePresenter>();
        game->Step(0.5s);
        for (size_t pack = 0; pack < packs.size(); ++pack)
            ExpectAsShown(fmt::format("pack {}, day {}", pack, day), [&] {
                goods::Click("FirstRecharge", fmt::format("action/list_btn/tab{}", pack));
                goods::Click("FirstRecharge", fmt::format("action/list_price/page{}/list_day/day{}", pack, day));
            });
        Close({"FirstRecharge"});
        const int64_t tomorrow = TimeManager::GetCurSeconds() + engine::SecondsPerDay;
        engine::Clock::SetDeviceNow(tomorrow);
        TimeManager::SetSeconds(tomorrow);
        game->Step(1.1s);
    }
}

INSTANTIATE_TEST_SUITE_P(Trophies, PromiseWalk, testing::Values(0, 100, 200, 400, 1100));
