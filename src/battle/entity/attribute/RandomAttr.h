#pragma once

#include <span>
#include <vector>

namespace game::battle {

class AttributeComponent;

// Turns a buff's row [RandomAttr, flag, value] into a flat bonus on an attribute drawn among those that the entity has
// and players are shown. Returns the row as it is without an entity, or if there is nothing to draw.
std::vector<int> OnRandomAttr(const AttributeComponent* attributes, std::span<const int> row);

}   // namespace game::battle
