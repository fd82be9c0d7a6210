#pragma once

#include "framework/define/ItemsStruct.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

// Small helpers for showing items: costs, qualities and level names. See also Tips.h and ShowReward.h.
namespace SimTools {

// How much of a cost the player can pay, and how much he lacks.
std::pair<int, int> SubResCheck(const ItemsStruct& cost);
std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>> SubResListCheck(const std::vector<ItemsStruct>& costs);

// Names in the package Common, by quality.
std::string GetFloorQualityBgIcon(int quality);
std::string GetCircleQualityBgIcon(int quality);
std::string_view GetQualityTextColor(int quality);
std::string GetQualityKey(int quality);

struct ChapterLevel {
    int Chapter = 1, Level = 1;
};
ChapterLevel GetBoxChapterLevel(int level);   // of a main level's id

}   // namespace SimTools

}   // namespace game
