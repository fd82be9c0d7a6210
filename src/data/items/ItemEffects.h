#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "framework/hook/Hook.h"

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
    engine::Callback<void()> callback{};   // once they have arrived
};

// Hooks through which an item gain reaches the features above the player's data.
struct ItemEffects : HookSet<ItemEffects> {
    // A month card is activated instead of being counted.
    Hook<void(int card, int num)> Item2MonthCard{"Item2MonthCard"};
    // A hero's card creates the hero, or turns into his chips. It is counted as well.
    Hook<void(int card, int num)> CardExchange{"CardExchange"};
    // Rolls a drop bag once and returns the rewards, of any kind.
    Hook<std::vector<ItemsStruct>(int bag, std::string_view reason)> RollBag{"RollBag"};
    // Grants a reward that is not an item: a hero or a chest.
    Hook<void(int id, std::string_view reason)> GrantOther{"GrantOther"};
    // Pays the rewards of all levels above the old one.
    Hook<void(int oldLevel, int newLevel, bool isShown)> PayLevels{"PayLevels"};

    Hook<void(AnimStruct)> Fly{"Fly"};
    // Presents a rare reward that the player has not seen yet.
    OptionalHook<void(int id)> ShowSeniorReward;
    // Called for every gain.
    OptionalHook<void(int id, int num, std::string_view reason)> Gained;
};

}   // namespace game
