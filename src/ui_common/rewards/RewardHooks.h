#pragma once

#include "framework/hook/Hook.h"

namespace game {

// Hooks from the rewards to the hero and chest features.
struct RewardHooks : HookSet<RewardHooks> {
    // Whether these are chips of a hero that the player owns or may get.
    Hook<bool(int itemId)> IsChipAvailable{"IsChipAvailable"};
    Hook<void(int heroId)> CreateHero{"CreateHero"};
    Hook<void(int chestId)> CreateTreasureChest{"CreateTreasureChest"};
    OptionalHook<bool()> IsTreasureChestFull;
};

}   // namespace game
