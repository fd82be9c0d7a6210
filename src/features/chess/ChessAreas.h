#pragma once

#include <string>
#include <vector>

namespace engine {
class UiComponent;
}

// How the chess windows show the areas for which players compete.
namespace game::ChessAreas {

std::vector<int> Ids();   // ascending

// Both are empty for an unknown area.
std::string NameOf(int areaId);
std::string IconOf(int areaId);

// Labels the islands of a world map, "n1" for the first area and so on, and highlights one of them.
void FillMap(engine::UiComponent& map, int highlightedId);
// Returns null if the map doesn't show the area.
engine::UiComponent* FindIsland(engine::UiComponent& map, int areaId);

}   // namespace game::ChessAreas
