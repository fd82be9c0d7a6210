#pragma once

#include "engine/core/Callback.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/hook/Hook.h"

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

struct HeroData;

// Hooks from the services to higher floors.
struct NetHooks : HookSet<NetHooks> {
    using Attributes = engine::OrderedMap<int, float>;

    // For matching: the line-up in the order of its slots, and a hero's attributes on the ladder.
    OptionalHook<std::vector<std::shared_ptr<HeroData>>()> DeployedHeroes;
    OptionalHook<std::optional<Attributes>(const HeroData& hero)> HeroAttributes;
    // The trophies from which a player takes part in seasons.
    OptionalHook<int()> SeasonCupThreshold{std::numeric_limits<int>::max()};
    // Lets a developer fight a copy of himself.
    OptionalHook<bool()> IsMatchingSelf;
    // Lets a developer skip rewarded videos. Returns true if it will call `reward` in the video's place.
    OptionalHook<bool(engine::Callback<void()> reward)> SkipVideo;

    Hook<void(const std::string& languageKey)> ShowTip{"ShowTip"};
};

}   // namespace game
