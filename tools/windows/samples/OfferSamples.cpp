#include "data/blocks/DailyGiftPackData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "features/shop/offers/DailyGifts.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "features/shop/offers/PiggyBankManager.h"
#include "framework/table/Rows.h"
#include "tables/TimeGiftPackCfg.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/tools/CommonTools.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

WindowSample Pushed(std::string state, int packId) {
    return {"GiftPackPush", std::move(state), [packId] {
                GiftPackPushManager::Ins().AddPushPack(GetRow<TimeGiftPackCfg>(packId));
                return Args{packId};
            }};
}

WindowSample Gifts(std::string state, DailyGiftPackType tab, int rechargeDays) {
    return {"DailyGiftPack", std::move(state), [=] {
                DailyGifts::UpdateRewardProgress();
                GetData<DailyGiftPackData>().RechargeDay = rechargeDays;
                GetData<DailyGiftPackData>().RewardCount = rechargeDays > 2;
                PlayerManager::Ins().UpdateGiftTimes(312, 2);
                return Args{tab};
            }};
}

WindowSample Bank(std::string state, int percent) {
    return {"PiggyBank", std::move(state), [percent] {
                PiggyBankManager::Ins().StartActivity();
                PiggyBankManager::Ins().AddActivitySchedul(percent);
                return Args{};
            }};
}

Args OnSecondDay() {
    PlayerManager::Ins().BuyFirstRecharge(1);
    PlayerManager::Ins().ReceiveFirstReward(1, 0);
    const int64_t yesterday = CommonTools::GetUtcTimeStamp() - engine::SecondsPerDay;
    GetData<PlayerDB>().NewFirstRechargeBuyTime.Edit().Set(1, ToDateList(yesterday));
    return {};
}

Args Investor() {
    GetData<LevelData>().CurrentLevel = 42;
    PlayerManager& player = PlayerManager::Ins();
    player.BuyFund(1, int(FundLevel::FundBase));
    for (const int level : {5, 10}) player.ReceiveFundReward(1, level, int(FundLevel::FundFree));
    return {};
}

}   // namespace

std::vector<WindowSample> OfferSamples() {
    const auto plain = [] { return Args{}; };
    return {
        Pushed("rank", 1011),
        Pushed("gold", 3013),
        Pushed("comeback", 2012),
        Gifts("daily", DailyGiftPackType::DailyGiftPack, 0),
        Gifts("weekly", DailyGiftPackType::WeeklyGiftPack, 5),
        Gifts("monthly", DailyGiftPackType::MonthlyGiftPack, 14),
        {"FirstRecharge", "offer", plain},
        {"FirstRecharge", "second_day", OnSecondDay},
        {"PotatoGift", "offer", plain},
        {"GetTicket", "short", plain},
        Bank("filling", 55),
        Bank("full", 100),
        {"ChapterAchievement", "money", [] { return Args{603}; }},
        {"ChapterAchievement", "diamonds", [] { return Args{602}; }},
        {"Fund", "new", plain},
        {"Fund", "investor", Investor},
    };
}

}   // namespace tools
