/*
 * Derives a beam's world direction from its turn, reversed when a negative x scale mirrors the
 * object.
 */
#include "battle/bullet/laser/Beam.h"

#include "battle/bullet/BulletTools.h"
#include "engine/scene/Node.h"

namespace game::battle {

engine::Vector2 BeamDirection(const engine::Node& beam) {
    const engine::Vector2 direction = engine::DirectionOf(TurnOf(beam));
    return beam.WorldScale().x < 0 ? -direction : direction;
}

}   // namespace game::battle
