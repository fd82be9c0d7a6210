#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "engine/core/Value.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace game::battle {

// What the battle needs of the features above it. Each feature replaces its own functions in its Register function.
// The defaults are those of a game without that feature, so every function can always be called.
struct BattleHooks {
    static BattleHooks& Ins();

    // The player's heroes.
    std::function<LineUp()> GetAllHeroWithLocation = [] { return LineUp(); };   // the deployed ones, by location
    std::function<std::shared_ptr<HeroData>(int cid)> GetHeroDataWithCid = [](int) { return nullptr; };
    std::function<void()> CalAllHeroSkillListAttr = [] {};
    // All attributes of the player's hero at that level, defaults included. Nullopt for a hero he doesn't own.
    std::function<std::optional<AttributeValues>(const std::string& uid, int lv, CombatType type)> GetHeroAttributes =
        [](const std::string&, int, CombatType) { return std::nullopt; };
    // The same for a hero of a computer side that fields `pool`.
    std::function<AttributeValues(const HeroData& hero, const LineUp& pool, CombatType type)> GetOpponentAttributes =
        [](const HeroData&, const LineUp&, CombatType) { return AttributeValues(); };

    // The tutorial.
    std::function<bool()> CheckSystemGuide = [] { return false; };
    std::function<bool()> CheckGuideCombatComplete = [] { return true; };
    std::function<bool(int guideId)> CheckAndDoGuide = [](int) { return false; };   // true when it has started
    std::function<int()> CurGuideId = [] { return 0; };
    bool IsGuideMix = false;      // the next summon brings the tutorial's merge partner
    bool CombatCanDrag = false;   // the developer console lets heroes be dragged

    // The season.
    std::function<bool()> IsJoinSeason = [] { return false; };
    std::function<std::optional<int>()> CurrentSeasonId = [] { return std::nullopt; };

    // The month card. Each uses up one of the day's grants and returns true, or returns false when there is none.
    std::function<bool()> TakeExtraCupGrant = [] { return false; };
    std::function<bool()> TakeFailedCupProtection = [] { return false; };

    // Shows a rewarded video, and calls back if the player has earned the reward.
    std::function<void(std::function<void()> onRewarded)> ShowAd = [](std::function<void()> onRewarded) {
        onRewarded();
    };

    // Switches to the main scene.
    std::function<void(engine::Args args)> BackToCity = [](engine::Args) {};
};

}   // namespace game::battle
