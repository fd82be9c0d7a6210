#pragma once

#include "ui_common/rewards/DropBag.h"

namespace game {

struct RankBoxCfg;

// Draws the chips of one chest among the pirates and sea monsters that the player owns or has unlocked: legendary ones
// first, then epic, rare and common ones. The welcome chest always holds the same card. The gold is not included.
RewardMap RollChest(const RankBoxCfg& chest);

}   // namespace game
