#pragma once

#include "framework/hook/Hook.h"

#include <string>
#include <string_view>

namespace game {

// Hooks from the player's data to higher floors.
struct PlayerHooks : HookSet<PlayerHooks> {
    // Whether the unlock conditions of a feature hold, by its name in PlayerSystemUnlock.
    Hook<bool(std::string_view system)> MeetsUnlockCondition{"MeetsUnlockCondition"};
    Hook<bool()> IsSevenDayUnlocked{"IsSevenDayUnlocked"};
    OptionalHook<void(const std::string& code)> SetSdkLanguage;
};

}   // namespace game
