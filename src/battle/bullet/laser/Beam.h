#pragma once

#include "engine/core/Clock.h"
#include "engine/math/Vector.h"

namespace engine {
class Node;
}

// What held lasers and line lasers share.
namespace game::battle {

// Returns where the object's x axis points in the world, also if the object is mirrored.
engine::Vector2 BeamDirection(const engine::Node& beam);

// Lets a beam hurt at its first contact, and then once in every interval of contact.
class HurtClock {
public:
    // Call it in each frame of contact. Returns whether the beam hurts in this one.
    bool Tick(float intervalSeconds) {
        const bool isDue = _lastHurtTime < 0 || _lastHurtTime >= intervalSeconds;
        _lastHurtTime = (isDue ? 0 : _lastHurtTime) + engine::Clock::Dt();
        return isDue;
    }
    // After this, the next contact must last a full interval.
    void LoseContact() { _lastHurtTime = std::min(_lastHurtTime, 0.f); }

private:
    float _lastHurtTime = -1;
};

}   // namespace game::battle
