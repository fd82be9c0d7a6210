#pragma once

#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Icons of an item that fly across the screen to where it is kept.
struct AnimStruct {
    engine::Vector2 StartPos{}, EndPos{};
    int Id = 0;
    int Num = 0;
    std::string Icon{};
    bool IsScale = false;
    float ScaleValue = 0;      // of an icon at its start
    bool IsUpSpring = false;   // they burst apart first
    bool IsFlyWarehouse = false;
    std::function<void()> callback{};   // once they have arrived
};

// What an item sets off in features above the player's data. Each feature fills in its own at start-up; what nobody has
// filled in does not happen.
struct ItemEffects {
    static ItemEffects& Ins();

    // A month card is activated instead of being counted.
    std::function<void(int card, int num)> Item2MonthCard;
    // The card of a hero makes the hero, or chips for it, and is counted as well.
    std::function<void(int card, int num)> CardExchange;
    // Rolls a drop bag once: what came out, of any kind.
    std::function<std::vector<ItemsStruct>(int bag, std::string_view reason)> RollBag;
    // Grants something that is no item: a hero or a chest.
    std::function<void(int id, std::string_view reason)> GrantOther;

    // Presents a rare reward that the player has not seen yet.
    std::function<void(int id)> ShowSeniorReward;
    std::function<void(AnimStruct)> Fly;
    // Pays the rewards of all levels above the old one, and shows them if asked for.
    std::function<void(int oldLevel, int newLevel, bool isShown)> PayLevels;

    // Hears of every gain, with its reason.
    std::vector<std::function<void(int id, int num, std::string_view reason)>> Gained;
};

}   // namespace game
