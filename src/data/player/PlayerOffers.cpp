#include "data/player/PlayerOffers.h"

#include "data/DataManager.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerHooks.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/ActivityFundCfg.h"
#include "tables/FirstRechargeCfg.h"

#include <algorithm>

namespace game {
namespace {

constexpr int lastPack = 3;   // the special gift is not offered to players who have it
constexpr int rewardDays = 3;

int64_t Now() { return TimeManager::GetCurSeconds(); }

bool Has(const std::vector<int>* list, int number) { return list && std::ranges::find(*list, number) != list->end(); }

// The highest level that the player has passed.
int PassLevel() { return GetData<LevelData>().CurrentLevel - 1; }

std::vector<const ActivityFundCfg*> RowsOf(int fundType) {
    std::vector<const ActivityFundCfg*> rows;
    for (const ActivityFundCfg& row : TableManager::Ins().GetTable<ActivityFundCfg>())
        if (row.Type == fundType) rows.push_back(&row);
    return rows;
}

std::vector<int> FundTypes() {
    std::vector<int> types;
    for (const ActivityFundCfg& row : TableManager::Ins().GetTable<ActivityFundCfg>())
        if (!Has(&types, row.Type)) types.push_back(row.Type);
    return types;
}

}   // namespace

// Funds

bool PlayerOffers::CheckFundBuy(int type, int level) const {
    return Has(GetData<PlayerDB>().AllFundBuy->Find(type), level);
}

void PlayerOffers::BuyFund(int type, int level) { GetData<PlayerDB>().AllFundBuy.Edit()[type].push_back(level); }

void PlayerOffers::ReceiveFundReward(int type, int passLv, int level) {
    GetData<PlayerDB>().AllFundReceive.Edit()[type][passLv].push_back(level);
}

bool PlayerOffers::CheckReceiveReward(int type) const {
    const auto* taken = GetData<PlayerDB>().AllFundReceive->Find(type);
    for (const ActivityFundCfg* row : RowsOf(type)) {
        if (row->ID > PassLevel()) continue;
        for (const FundLevel level : engine::ValuesOf<FundLevel>()) {
            const bool isOpen = level == FundLevel::FundFree || CheckFundBuy(type, int(level));
            if (isOpen && !Has(taken ? taken->Find(row->ID) : nullptr, int(level))) return true;
        }
    }
    return false;
}

BtnState PlayerOffers::CheckFundBtnState(int type) const {
    const auto before = RowsOf(type - 1);
    if (type > 1 && !before.empty() && PassLevel() < before.back()->ID) return BtnState::Lock;
    return CheckReceiveReward(type) ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

int PlayerOffers::GetOpenFundViewType() const {
    std::vector<int> open = FundTypes();
    std::erase_if(open, [this](int type) { return CheckFundBtnState(type) == BtnState::Lock; });
    for (const int type : open)
        if (CheckReceiveReward(type)) return type;
    for (const int type : open)
        if (!CheckFundBuy(type, int(FundLevel::FundBase)) || !CheckFundBuy(type, int(FundLevel::FundPremium)))
            return type;
    return 1;
}

// First recharge

void PlayerOffers::BuyFirstRecharge(int id) {
    GetData<PlayerDB>().NewFirstRechargeBuyIds.Edit().push_back(id);
    GetData<PlayerDB>().NewFirstRechargeBuyTime.Edit().Set(id, ToDateList(Now()));
}

void PlayerOffers::ReceiveFirstReward(int id, int day) {
    std::vector<int>& days = GetData<PlayerDB>().NewFirstRechargeReceive.Edit()[id];
    days.insert(std::ranges::upper_bound(days, day), day);
}

// A purchase without a date counts as an old one, so that all its days are open. So does one with a date in the future,
// from a clock that was ahead.
bool PlayerOffers::CheckReceiveFirstReward(int id, int day) const {
    if (!Has(&GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(), id)) return true;
    const int64_t bought = FromDateList(GetData<PlayerDB>().NewFirstRechargeBuyTime->Get(id));
    const int age = TimeManager::GetCurDay() - engine::DayNumber(bought);
    if (age >= 0 && age < day) return true;
    return Has(GetData<PlayerDB>().NewFirstRechargeReceive->Find(id), day);
}

bool PlayerOffers::CheckFirstRechargeReceive(int id) const {
    for (int day = 0; day < rewardDays; ++day)
        if (!CheckReceiveFirstReward(id, day)) return true;
    return false;
}

bool PlayerOffers::CheckShowFirstCharge() const {
    if (!Has(&GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(), 1)) return true;
    return std::ranges::any_of(GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(), [](int id) {
        const auto* pack = TableManager::Ins().GetTableData<FirstRechargeCfg>(id);
        return pack && GetData<PlayerDB>().NewFirstRechargeReceive->Get(id).size() < pack->Reward.size();
    });
}

void PlayerOffers::ResetFirstShowTime() { GetData<PlayerDB>().FirstRechargePopTime = ToDateList(Now()); }

bool PlayerOffers::CheckPotatoGiftShow() const {
    if (Has(&GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(), lastPack) || GetData<PlayerDB>().IsPotatoGiftBuy == 1)
        return false;
    if (GetData<PlayerDB>().PotatoGiftPopTime->empty()) return true;
    const int64_t shown = FromDateList(GetData<PlayerDB>().PotatoGiftPopTime);
    return Now() - shown <= int64_t(DataManager::GlobalInt("PotatoGift")) * 3600;
}

// Seven days

void PlayerOffers::SetSevenUnlockTime(bool isNow) {
    GetData<PlayerDB>().SevenUnlockTime = isNow ? ToDateList(Now()) : GetData<PlayerDB>().RegistTime.Get();
    SevenDayStarted.Call();
}

int64_t PlayerOffers::GetSevenTime() {
    const PlayerDB& player = GetData<PlayerDB>();
    if (player.SevenUnlockTime->empty()) {
        if (!PlayerHooks::Ins().IsSevenDayUnlocked()) return Now() - FromDateList(player.RegistTime);
        SetSevenUnlockTime(false);
    }
    const int64_t seconds = Now() - FromDateList(player.SevenUnlockTime);
    if (seconds >= 0) return seconds;
    SetSevenUnlockTime(true);   // the clock was ahead when the week began
    return 0;
}

void PlayerOffers::ResetSevenActivityShowTime() { GetData<PlayerDB>().SevenActivityPopTime = ToDateList(Now()); }

}   // namespace game
