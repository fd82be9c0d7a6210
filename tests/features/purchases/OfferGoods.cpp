#include "data/DataManager.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/PiggyBankData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/purchases/Goods.h"
#include "features/shop/offers/DailyGifts.h"
#include "features/shop/offers/FundTools.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "features/shop/offers/PiggyBankManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/FirstRechargeCfg.h"
#include "tables/PiggyBankCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/TimeGiftPackCfg.h"

#include <fmt/format.h>

using namespace game;

namespace goods {

namespace {

enum { Diamond = 100002, Ticket = 100003 };

PlayerDB& Player() { return GetData<PlayerDB>(); }

void Show(std::string_view window, engine::Args args = {}) {
    ZaveDedi::UIMgr().ShowWindowWithName(window, std::move(args));
}

// A good that is bought with these clicks.
PaidGood Good(int moneyId, std::string window, std::vector<std::string> parts, std::vector<Gain> gains) {
    const auto buy = [window, parts] {
        for (const std::string& part : parts) Click(window, part);
    };
    return {moneyId, window, {}, buy, std::move(gains)};
}

std::vector<Gain> GainsOf(const ShopGiftPackCfg& gift) {
    std::vector<Gain> gains = BagGains(gift.Reward);
    gains.push_back(
        {fmt::format("gift {}", gift.ID), [id = gift.ID] { return PlayerManager::Ins().GetGiftTimes(id); }});
    return gains;
}

}   // namespace

std::vector<PaidGood> PushedGoods() {
    std::vector<PaidGood> goods;
    for (const TimeGiftPackCfg& pack : AllRows<TimeGiftPackCfg>()) {
        goods.push_back(Good(pack.RechargeId, "GiftPackPush", {"ActMain/btn_buy"}, BagGains(pack.Award)));
        goods.back().Open = [id = pack.ID] {
            GiftPackPushManager::Ins().AddPushPack(GetRow<TimeGiftPackCfg>(id));
            Show("GiftPackPush", {id});
        };
    }
    return goods;
}

std::vector<PaidGood> DailyGiftGoods() {
    DailyGifts::UpdateRefreshTime();
    std::vector<PaidGood> goods;
    for (const DailyGiftPackType tab : engine::ValuesOf<DailyGiftPackType>())
        for (const GiftStruct& gift : GiftPackTool::GetGiftCfg(int(tab), false, false)) {
            const ShopGiftPackCfg& row = *gift.Config;
            if (row.Price[0] == 0) continue;
            goods.push_back(
                Good(row.Price[1], "DailyGiftPack", {fmt::format("list_gift/gift{}", row.Stall)}, GainsOf(row)));
            goods.back().Open = [tab, loop = row.Loop] {
                Player().SetGiftPackLoop(int(tab), loop);
                Show("DailyGiftPack", {tab});
            };
        }
    return goods;
}

std::vector<PaidGood> WelcomeGoods() {
    std::vector<PaidGood> goods;
    // The good for all packs comes when the player has them already, so it pays their days at once.
    PaidGood all = Good(DataManager::GlobalInt("AllFirstMoneyId"), "FirstRecharge", {"action/btn_buyAll"}, {});
    for (const FirstRechargeCfg& pack : AllRows<FirstRechargeCfg>()) {
        const Gain owned{fmt::format("pack {}", pack.ID),
                         [id = pack.ID] { return std::ranges::count(Player().NewFirstRechargeBuyIds.Get(), id); }};
        goods.push_back(Good(pack.MoneyTemplateId, "FirstRecharge",
                             {fmt::format("action/list_btn/tab{}", goods.size()), "action/btn_buy"}, {owned}));
        for (const int bag : pack.Reward) std::ranges::copy(BagGains(bag), std::back_inserter(all.Gains));
    }
    goods.push_back(all);
    const std::vector<int> special = DataManager::GlobalInts("PotatoGift");
    goods.push_back(Good(special[1], "PotatoGift", {"action/btn_buy"}, BagGains(special[2])));
    goods.back().Gains.push_back({"special gift", [] { return Player().IsPotatoGiftBuy.Get(); }});
    return goods;
}

std::vector<PaidGood> DormantGoods() {
    std::vector<PaidGood> goods;
    for (const PiggyBankCfg& bank : AllRows<PiggyBankCfg>()) {
        goods.push_back(Good(bank.PriceId, "PiggyBank", {"Action/btn_yellow"}, {ItemGain(Diamond, bank.FullDiamond)}));
        goods.back().Open = [id = bank.ID] {
            PiggyBankManager::Ins().StartActivity();
            PiggyBankManager::Ins().AddActivitySchedul(100);
            GetData<PiggyBankData>().CId = id;
            Show("PiggyBank");
        };
    }
    GetData<LevelData>().CurrentLevel = 100;
    for (const int type : FundTools::GetConfigType())
        for (const auto& [level, button] : {std::pair(1, "btn_second"), {2, "btn_third"}}) {
            const Gain owned{fmt::format("fund {} level {}", type, level), [type, level = level] {
                                 return std::ranges::count(Player().AllFundBuy->Get(type), level);
                             }};
            goods.push_back(Good(type * 1000 + level, "Fund", {fmt::format("btn_list/tab{}", type), button}, {owned}));
        }
    for (const GiftStruct& gift : GiftPackTool::GetGiftCfg(int(EGiftType::ChapterGift), false, false)) {
        if (gift.Config->Price[0] != 1) continue;
        goods.push_back(Good(gift.Config->Price[1], "ChapterAchievement", {"com_act/btn_buy"}, GainsOf(*gift.Config)));
        goods.back().Open = [id = gift.Id] { Show("ChapterAchievement", {id}); };
    }
    return goods;
}

std::vector<PricedGood> PricedOffers() {
    const auto& captain = GetRow<ShopGiftPackCfg>(602);
    return {
        {"tickets",
         Diamond,
         60,
         "GetTicket",
         {},
         "GetTicketWin/btn_buy",
         "TIPS_PURCHASE_FAIL",
         true,
         {ItemGain(Ticket, 15)}},
        {"chapter gift", captain.Price[0], captain.Price[1], "ChapterAchievement",
         [] { Show("ChapterAchievement", {602}); }, "ChapterAchievementWin/btn_buy", "", true, GainsOf(captain)},
    };
}

}   // namespace goods
