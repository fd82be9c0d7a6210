#pragma once

#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

struct ItemsCfg;

// Small helpers for showing items: costs, qualities and level names. See also Tips.h and ShowReward.h.
namespace SimTools {

// Names in the package Common, by quality.
std::string GetFloorQualityBgIcon(int quality);
std::string GetCircleQualityBgIcon(int quality);
std::string_view GetQualityTextColor(int quality);
std::string GetQualityKey(int quality);

// What the item is good for, or that the player will never need more of it.
std::string GetItemTips(const ItemsCfg& item);

struct ChapterLevel {
    int Chapter = 1, Level = 1;
};
ChapterLevel GetBoxChapterLevel(int level);   // of a main level's id

// Nothing in the game calls these yet.

// How much of a cost the player can pay, and how much he lacks.
std::pair<int, int> SubResCheck(const ItemsStruct& cost);
std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>> SubResListCheck(const std::vector<ItemsStruct>& costs);
// Keep a camera position within the city, whose bounds depend on the main camera's zoom, or within the relic map.
engine::Vector3 OnCheckCameraEdge(engine::Vector3 newP);
engine::Vector3 OnCheckRelicCameraEdge(engine::Vector3 newP);

}   // namespace SimTools

}   // namespace game
