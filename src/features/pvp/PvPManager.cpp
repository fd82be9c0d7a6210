/*
 * Runs a trophy ladder on one saved block, PvPData, which holds the trophies, attempts, purchases
 * and claimed boxes. The rank isn't stored: it follows from the trophies and the band widths in
 * PvPRankCfg, and box states and season rewards follow from the rank. Opening the screen calls
 * OnPvPViewOpen, which settles an ended season before it joins one, and then
 * CheckAndResetChallengeCount, which must run before the attempts are read.
 */
#include "features/pvp/PvPManager.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/PvPData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "tables/PlayerIconCfg.h"
#include "tables/PvPRankCfg.h"
#include "tables/PvPSeasonCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace Reason = TAEvents::NewResChangeReason;

namespace {

// The numbers of PvPChallengeTimes in Global.csv.
enum class Attempts { Free, PerPurchase, PurchaseLimit, BasePrice, PriceStep };
// The enumerator's value is the index into the setting, so the order of Attempts must match the
// order of the numbers: Free reads number 0 and PriceStep number 4.
int Setting(Attempts number) { return DataManager::GlobalInt("PvPChallengeTimes", size_t(number)); }

PvPData& Data() { return GetData<PvPData>(); }

int CurrentRank() {
    const PvPRankCfg* rank = PvPManager::FindRankCfgByTrophies(Data().TrophyNum);
    return rank ? rank->ID : 0;
}

}   // namespace

PvpOutsidersData PvPManager::GetOutsidersData() const {
    PlayerManager& player = PlayerManager::Ins();
    const PlayerIconCfg *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    return {.Rank = CurrentRank(),
            .Icon = avatar ? avatar->ID : 0,
            .Frame = frame ? frame->ID : 0,
            .Uname = player.GetPlayerName(),
            .Trophies = Data().TrophyNum,
            .Cp = int(GetPlayerCombatPower())};
}

float PvPManager::GetPlayerCombatPower() const { return float(PlayerManager::Ins().GetLv()); }

std::optional<PvPSeasonResult> PvPManager::OnPvPViewOpen() {
    std::optional<PvPSeasonResult> result;
    if (ShouldSeasonSettlement()) result = Settle();
    // The standing is read again because Settle may have changed it. A season that was settled
    // earlier is left here, before Join runs.
    if (Joined().Standing() == SeasonStanding::Settled) Joined().Leave();
    Joined().Join();
    return result;
}

bool PvPManager::ShouldSeasonSettlement() { return Joined().Standing() == SeasonStanding::Over; }

JoinedSeason PvPManager::Joined() { return _calendar.JoinedBy(Data()); }

PvPSeasonResult PvPManager::Settle() {
    // The season and trophies are copied first, since the steps below reset the count and leave
    // the season.
    PvPSeasonResult result{Data().JoinSeasonID, Data().TrophyNum, {}};
    if (const PvPRankCfg* rank = FindRankCfgByTrophies(result.Trophies)) {
        result.Rewards = DropBag::Of(rank->SeasonReward).Roll();
        RewardTools::ReceiveCommonItemDict(result.Rewards, Reason::PVPLastRankReward);
        // The player restarts at the bottom of the rank that SeasonRank names. With widths 10, 20
        // and 30 for ranks 1 to 3 and a SeasonRank of 2, that is 10 trophies.
        Data().TrophyNum = GetRankTrophyScope(rank->SeasonRank).first;
    }
    Joined().Leave();
    Data().ReceiveBoxReset();
    return result;
}

const PvPSeasonCfg* PvPManager::FindCurrentPvPSeasonCfg() { return _calendar.FindRunning(); }
const PvPSeasonCfg* PvPManager::FindCloseAreanaSeasonCfg() { return _calendar.FindRunningOrNext(); }

// StartNumb is the width of a band, so the running sum is the first count beyond it. With widths
// 10, 20 and 0, 9 trophies give the first rank, 10 the second, and 30 or more run through the loop
// to the last. This needs the rows in ascending order.
const PvPRankCfg* PvPManager::FindRankCfgByTrophies(int stars) {
    const PvPRankCfg* last = nullptr;
    int bound = 0;
    for (const PvPRankCfg& rank : AllRows<PvPRankCfg>()) {
        last = &rank;
        bound += rank.StartNumb;
        if (stars < bound) break;
    }
    return last;
}

// Sums the widths below the rank: with 10, 20 and 0, the second rank gives {10, 29} and the third
// {30, 29}. An unknown rank gets the total of all widths as its start.
std::pair<int, int> PvPManager::GetRankTrophyScope(int rankLevel) {
    int lower = 0;
    for (const PvPRankCfg& rank : AllRows<PvPRankCfg>()) {
        if (rank.ID == rankLevel) return {lower, lower + rank.StartNumb - 1};
        lower += rank.StartNumb;
    }
    return {lower, lower - 1};
}

std::string PvPManager::GetPvPRankLevelLanguage(int rankLevel) {
    const PvPRankCfg& rank = GetRow<PvPRankCfg>(rankLevel);
    return fmt::format("[color={}]{}[/color]", rank.RankColor, Text(rank.NameKey));
}

std::string PvPManager::GetPvPRankLevelIcon(int rankLevel) {
    return PathDF::Common + GetRow<PvPRankCfg>(rankLevel).RankIcon;
}

void PvPManager::CheckAndResetChallengeCount() {
    const std::string today =
        engine::WriteDate(engine::DateAt(CommonTools::GetUtcTimeStamp(), engine::Utc8), "yyyy-MM-dd");
    // The stored date is empty before the first visit, which also counts as another day. The day
    // changes at 16:00 UTC, which is midnight at UTC+8.
    if (Data().PvPDayChallengeDate.Get() == today) return;
    Data().PvPDayChallengeDate = std::optional(today);
    Data().DailyReset();
}

int PvPManager::GetRemainTimes() const {
    // With 3 free attempts, 2 per purchase, one purchase and 4 attempts used, 3 + 1 * 2 - 4 leaves
    // 1.
    return Setting(Attempts::Free) + Data().PvPDayDiamondBuyCount * Setting(Attempts::PerPurchase) -
           Data().PvPDayChallengeCount;
}

bool PvPManager::TakeAttempt() {
    if (GetRemainTimes() < 1) return false;
    Data().InitalTrophy = Data().TrophyNum.Get();
    Data().PvPDayChallengeCount = Data().PvPDayChallengeCount + 1;
    return true;
}

bool PvPManager::CanBuyTimes() const { return Data().PvPDayDiamondBuyCount < Setting(Attempts::PurchaseLimit); }

int PvPManager::GetBuyTimesNeedDiamond() const {
    // The price rises with the purchases already made today: with a base of 50 and a step of 20,
    // the third costs 50 + 2 * 20 = 90.
    return Setting(Attempts::BasePrice) + Data().PvPDayDiamondBuyCount * Setting(Attempts::PriceStep);
}

// Callers ask CanBuyTimes first, as the daily limit isn't part of this call. The count rises only
// after payment, so the price charged is the one shown before.
bool PvPManager::BuyTimes() {
    if (!SimDataManager::Ins().TrySpend(GameConfig::ItemId::Diamond, GetBuyTimesNeedDiamond(),
                                        Reason::PVPBuyChallengeTimes))
        return false;
    Data().PvPDayDiamondBuyCount = Data().PvPDayDiamondBuyCount + 1;
    return true;
}

TaskBoxState PvPManager::CheckBoxState(int rankLevel) const {
    // Ranks are compared by ID, so the IDs must rise with the ladder.
    if (CurrentRank() < rankLevel) return TaskBoxState::Deficiency;
    const bool isClaimed = std::ranges::count(Data().SeasonReceiveBoxs.Get(), rankLevel) > 0;
    return isClaimed ? TaskBoxState::Opened : TaskBoxState::Available;
}

RewardMap PvPManager::ReceiveBox(int rankLevel) {
    if (CheckBoxState(rankLevel) != TaskBoxState::Available) return {};
    // The claim is recorded before the reward is granted, and a second call finds the box Opened
    // and returns nothing. The bag is rolled once, so the returned map is exactly what was
    // granted.
    Data().SeasonReceiveBoxs.Edit().push_back(rankLevel);
    const RewardMap rewards = DropBag::Of(GetRow<PvPRankCfg>(rankLevel).RankReward).Roll();
    RewardTools::ReceiveCommonItemDict(rewards, Reason::PVPBoxReceive);
    return rewards;
}

bool PvPManager::CheckRedDot() const {
    for (const PvPRankCfg& rank : AllRows<PvPRankCfg>())
        if (rank.RankReward > 0 && CheckBoxState(rank.ID) == TaskBoxState::Available) return true;
    return GetRemainTimes() > 0;
}

void PvPManager::OnWaveEnd(bool win) {
    if (win) Data().TrophyNum = Data().TrophyNum + 1;
}

}   // namespace game
