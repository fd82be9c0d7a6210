#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "engine/core/Callback.h"
#include "engine/core/value/Value.h"
#include "framework/hook/Hook.h"

#include <memory>
#include <optional>

namespace game::battle {

// What the battle needs of the features above it. Each feature fills in its own hooks in its Register function.
struct BattleHooks : HookSet<BattleHooks> {
    // The player's heroes.
    Hook<LineUp()> GetAllHeroWithLocation{"GetAllHeroWithLocation"};   // the deployed ones, by location
    Hook<std::shared_ptr<HeroData>(int cid)> GetHeroDataWithCid{"GetHeroDataWithCid"};
    Hook<void()> CalAllHeroSkillListAttr{"CalAllHeroSkillListAttr"};
    // All attributes of the player's hero at that level, defaults included. Nullopt for a hero he doesn't own.
    Hook<std::optional<AttributeValues>(const std::string& uid, int lv, CombatType type)> GetHeroAttributes{
        "GetHeroAttributes"};

    // The tutorial. Without it, it counts as finished.
    OptionalHook<bool()> CheckSystemGuide;
    OptionalHook<bool()> CheckGuideCombatComplete{true};
    OptionalHook<bool(int guideId)> CheckAndDoGuide;   // true when it has started
    OptionalHook<int()> CurGuideId;
    bool IsGuideMix = false;      // the next summon brings the tutorial's merge partner
    bool CombatCanDrag = false;   // the developer console lets heroes be dragged

    // The season.
    OptionalHook<bool()> IsJoinSeason;
    OptionalHook<std::optional<int>()> CurrentSeasonId;

    // The month card. Each uses up one of the day's grants and returns true, or returns false when there is none.
    OptionalHook<bool()> TakeExtraCupGrant;
    OptionalHook<bool()> TakeFailedCupProtection;

    // Offers a rewarded video for what `info` describes, and calls back if the player has earned the reward.
    Hook<void(std::string info, engine::Callback<void()> onRewarded)> ShowAd{"ShowAd"};

    // Notes the result of an auto-chess game for the settlement, which may not open before the next start.
    Hook<void(EBattleState state)> NoteChessGame{"NoteChessGame"};

    // Switches to the main scene.
    Hook<void(engine::Args args)> BackToCity{"BackToCity"};
};

}   // namespace game::battle
