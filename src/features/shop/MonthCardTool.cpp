#include "features/shop/MonthCardTool.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/CalendarData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "features/level/SettlementWindow.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/MonthlyCardCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game::MonthCardTool {

using CommonTools::GetUtcTimeStamp;
using Duration = MonthCardDurationType;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

PlayerDB& Player() { return GetData<PlayerDB>(); }

Property<int64_t>& DeadlineOf(MonthCardType type) {
    return type == MonthCardType::Diamond ? Player().DiamondMonthCardDeadline : Player().AdMonthCardDeadline;
}

int DayOf(int64_t moment) { return engine::DayNumber(moment, engine::Utc8); }

void NoteReceived(int64_t moment) {
    Player().LastDiamondMonthCardReceiveTime = std::max<int64_t>(Player().LastDiamondMonthCardReceiveTime, moment);
}

// The daily rewards that a new Diamond card gives at once: those still due, and today's unless an earlier card is still
// valid.
RewardMap SettleDays() {
    const int days = CheckMonthCardCanReceive() + !IsMonthCardValid(MonthCardType::Diamond);
    NoteReceived(GetUtcTimeStamp());
    HideWindow<MonthCardRewardPresenter>();   // it would pay the same days
    return GetDayRewards(days);
}

Duration DurationOfItem(int itemId) {
    switch (itemId) {
        case GameConfig::ItemId::VipMonthCard:
            return Duration::Month;
        case GameConfig::ItemId::VipSeasonCard:
            return Duration::Season;
        case GameConfig::ItemId::VipForeverCard:
            return Duration::Forever;
        default:
            return Duration::Week;
    }
}

bool TakePerk(Property<int64_t>& lastUse, Property<int>& usesThatDay, std::string_view limitKey) {
    if (!IsMonthCardValid(MonthCardType::AD)) return false;
    const int64_t now = GetUtcTimeStamp();
    const int daysAhead = DayOf(lastUse) - DayOf(now);   // more than one: the clock was far ahead then
    if (daysAhead < 0 || daysAhead > 1)
        usesThatDay = 0;
    else if (daysAhead == 1 || usesThatDay >= DataManager::GlobalInt(limitKey))
        return false;
    lastUse = now;
    ++usesThatDay;
    SettlementView::VipBenefitFlag() = true;
    return true;
}

}   // namespace

bool IsMonthCardValid(MonthCardType type) { return GetDeadline(type) != 0 && GetDeadline(type) >= GetUtcTimeStamp(); }

int64_t GetDeadline(MonthCardType type) { return DeadlineOf(type); }

// The AD card has the rows 1 to 3, the Diamond card 101 to 103.
const MonthlyCardCfg& GetCardCfg(MonthCardType type, Duration duration) {
    return GetRow<MonthlyCardCfg>((type == MonthCardType::Diamond ? 100 : 0) + int(duration) % 10);
}

int64_t CalDuration(MonthCardType type, Duration duration) {
    if (duration == Duration::Forever) return ForeverDeadline;
    return int64_t(GetCardCfg(type, duration).Day) * engine::SecondsPerDay;
}

void UpdateMonthCardDeadline(MonthCardType type, int64_t seconds) {
    const int64_t start = std::max(GetDeadline(type), GetUtcTimeStamp());
    DeadlineOf(type) = start + std::min(seconds, ForeverDeadline - start);
    CityEntries::RefreshAll();
}

RewardMap AddMonthCard(MonthCardType type, Duration duration) {
    RewardMap rewards;
    if (type == MonthCardType::Diamond) rewards = SettleDays();
    UpdateMonthCardDeadline(type, CalDuration(type, duration));
    if (duration != Duration::Forever) {
        const CfgArray<int>& gift = GetCardCfg(type, duration).BuyReward;
        AddIntDic(rewards, gift[0], gift[1]);
    }
    RewardTools::ReceiveCommonItemDict(rewards, Reason::MonthCardBuyReceive);
    return rewards;
}

RewardMap ExchangeDiamondCard(int days) {
    const RewardMap rewards = SettleDays();
    UpdateMonthCardDeadline(MonthCardType::Diamond, int64_t(days) * engine::SecondsPerDay);
    RewardTools::ReceiveCommonItemDict(rewards, Reason::MonthCardExchangeReceive);
    return rewards;
}

void Item2MonthCard(int itemId, int num) {
    std::vector<RewardShow> shown;
    for (int i = 0; i < num; ++i)
        for (const MonthCardType type : {MonthCardType::Diamond, MonthCardType::AD})
            for (const auto& [id, count] : AddMonthCard(type, DurationOfItem(itemId)))
                shown.push_back(RewardTools::GetRewardShowById(id, count));
    if (!shown.empty()) ShowWindow<RewardPopPresenter>(shown);
}

// Once the card has expired, the day of its deadline gives no reward.
int CheckMonthCardCanReceive() {
    const int64_t deadline = GetDeadline(MonthCardType::Diamond);
    if (deadline == 0) return 0;
    const int lastDay = IsMonthCardValid(MonthCardType::Diamond) ? DayOf(GetUtcTimeStamp()) : DayOf(deadline) - 1;
    return std::max(0, lastDay - DayOf(Player().LastDiamondMonthCardReceiveTime));
}

RewardMap GetDayRewards(int days) {
    RewardMap sum;
    if (days < 1) return sum;
    for (const auto& reward : GetCardCfg(MonthCardType::Diamond, Duration::Week).DayReward)
        AddIntDic(sum, reward[0], reward[1] * days);
    return sum;
}

void ReceiveDayRewards(int days) {
    RewardTools::ReceiveCommonItemDict(GetDayRewards(days), Reason::MonthCardRewardDay);
    const int64_t now = GetUtcTimeStamp();
    const int64_t otherDays = DayOf(now) - DayOf(Player().LastDiamondMonthCardReceiveTime) - days;
    NoteReceived(now - otherDays * engine::SecondsPerDay);   // on the last day that is paid
}

// Both dates move alike, so the number of rewards stays as it was. If only the last day is unpaid,
// the card keeps its end.
void CorrectDates() {
    PlayerDB& player = Player();
    Property<int64_t>& setBack = GetData<CalendarData>().DiamondCardSetBack;
    const int64_t now = GetUtcTimeStamp(), paid = player.LastDiamondMonthCardReceiveTime;
    int64_t change = 0;
    if (paid + setBack <= now)
        change = setBack;
    else if (now < paid && DayOf(paid) + 1 < DayOf(player.DiamondMonthCardDeadline))
        change = now - paid;
    if (change == 0) return;
    player.LastDiamondMonthCardReceiveTime += change;
    if (player.DiamondMonthCardDeadline != ForeverDeadline) player.DiamondMonthCardDeadline += change;
    setBack -= change;
}

bool TakeExtraCup() {
    return TakePerk(Player().LastExtraCupReceiveTime, Player().ExtraCupReceiveCount, "WinTrophyBonus");
}

bool TakeFailedCupProtect() {
    return TakePerk(Player().LastFailedCupProtectTime, Player().FailedCupProtectCount, "LoseTrophyProtect");
}

}   // namespace game::MonthCardTool
