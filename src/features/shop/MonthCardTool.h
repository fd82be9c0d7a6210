#pragma once

namespace game {

enum class MonthCardType { AD = 1, Diamond };

// The rules of the two month cards.
namespace MonthCardTool {

bool IsMonthCardValid(MonthCardType type);

}   // namespace MonthCardTool

}   // namespace game
