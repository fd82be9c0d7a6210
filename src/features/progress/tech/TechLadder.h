#pragma once

#include <optional>
#include <vector>

// The technologies: a chain of normal ones, three to a player level, and a chain of special ones beside it.
namespace game {

struct TechnologyCfg;

struct TechItem {
    const TechnologyCfg* Config = nullptr;
    bool IsLocked = true;
    bool IsReddot = false;
};

// One row of the ladder.
struct TechSet {
    int Lv = 0;
    std::vector<TechItem> TechItems = {};
    std::optional<TechItem> Special = {};
};

// Why a technology can't be bought. If there are several reasons, the player sees the first.
enum class TechObstacle { None, Owned, Level, Previous, Price };

namespace TechLadder {

std::vector<TechSet> Build();   // the top row first
TechObstacle FindObstacle(const TechnologyCfg& tech);
// Takes the price and unlocks the technology. Returns false, and changes nothing, if there is an obstacle.
bool Buy(const TechnologyCfg& tech);
bool HasRedDot();

}   // namespace TechLadder

}   // namespace game
