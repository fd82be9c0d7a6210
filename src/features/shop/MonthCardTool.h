#pragma once

#include "ui_common/rewards/DropBag.h"

#include <cstdint>
#include <limits>

namespace game {

struct MonthlyCardCfg;

enum class MonthCardType { AD = 1, Diamond };
enum class MonthCardDurationType { Week = 101, Month, Season, Forever };

// The rules of the two month cards. The AD card gives the rewards of videos without showing them, and protects
// trophies. The Diamond card gives a reward every day. Days change at midnight in UTC+8.
namespace MonthCardTool {

inline constexpr int64_t ForeverDeadline = std::numeric_limits<int64_t>::max();

bool IsMonthCardValid(MonthCardType type);
int64_t GetDeadline(MonthCardType type);   // in seconds since 1970; 0 if the player never had the card
const MonthlyCardCfg& GetCardCfg(MonthCardType type, MonthCardDurationType duration);   // Forever has no row
int64_t CalDuration(MonthCardType type, MonthCardDurationType duration);
// Adds the time to what a valid card has left.
void UpdateMonthCardDeadline(MonthCardType type, int64_t seconds);

// Both also grant the card's rewards that are due, and return them.
RewardMap AddMonthCard(MonthCardType type, MonthCardDurationType duration);
RewardMap ExchangeDiamondCard(int days);
// Each such item gives both cards.
void Item2MonthCard(int itemId, int num);

int CheckMonthCardCanReceive();      // the number of daily rewards that are due
RewardMap GetDayRewards(int days);   // grants nothing
// Pays as many days as the player was shown. The card may have ended since; a day that has begun since stays due.
void ReceiveDayRewards(int days);
// If the last reward was received in the future, the card goes on from today with as many days as it had. When that
// moment has come, its dates return: the clock may only have been behind.
void CorrectDates();

// The AD card's daily perks on the ladder. Each uses one up and returns true, or returns false if there is none left.
bool TakeExtraCup();
bool TakeFailedCupProtect();

}   // namespace MonthCardTool

}   // namespace game
