#pragma once

#include "engine/core/Record.h"

#include <optional>
#include <vector>

namespace game::battle {

// A formation of monsters, as the map tool stores it.
struct MonsterInfo {
    float X = 0, Y = 0, Z = 0;
};
RECORD(MonsterInfo, X, Y, Z)

struct MonsterGroup {
    int Id = 0;
    std::vector<MonsterInfo> Monsters;
};
RECORD(MonsterGroup, Id, Monsters)

namespace MonsterGroupTool {
// Only during a battle. Returns nullopt if the group's file is missing or malformed.
std::optional<MonsterGroup> Load(int id);
}   // namespace MonsterGroupTool

}   // namespace game::battle
