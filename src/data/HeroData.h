#pragma once

#include "engine/core/OrderedMap.h"
#include "engine/core/Record.h"

#include <optional>
#include <string>

namespace game {

// One hero that the player owns.
struct HeroData {
    std::string Uid;   // of this one: a player may own several of a kind
    int Cid = 0;       // the row of HeroCfg
    int Lv = 0;
    bool LeaderSkillActive = false;
    engine::OrderedMap<int, int> CardDressedIndex;             // line-up to place in it; none: not in that line-up
    std::optional<engine::OrderedMap<int, int>> SkillLevels;   // of captains: skill group to level
    int SkillResetCount = 0;
};
RECORD(HeroData, Uid, Cid, Lv, LeaderSkillActive, CardDressedIndex, SkillLevels, SkillResetCount)

}   // namespace game
