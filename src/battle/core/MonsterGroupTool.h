#pragma once

#include "framework/tool/MapData.h"

#include <optional>

namespace game::battle {

namespace MonsterGroupTool {
// Nothing in the game calls this yet. Only during a battle. Returns nullopt if the group's file is missing or
// malformed.
std::optional<MonsterGroup> Load(int id);
}   // namespace MonsterGroupTool

}   // namespace game::battle
