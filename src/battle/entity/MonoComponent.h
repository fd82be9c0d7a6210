#pragma once

#include "engine/core/Clock.h"
#include "engine/scene/Component.h"

namespace game::battle {

class CombatEntity;

// Ties an entity to its scene object: it turns the engine's steps into the entity's ticks, and lets a collider find
// the entity. A hidden object gets no ticks.
class MonoComponent final : public engine::Component {
public:
    static constexpr float Interval = 0.1f;   // seconds between logic ticks

    // Returns the entity bound to the object or its nearest parent, or null.
    static battle::CombatEntity* EntityOf(const engine::Node& object);

    void SetEntity(battle::CombatEntity* entity);

    void OnPhysics() override;
    void OnFrame() override;
    void OnLate() override;

    int Uid = 0;   // the entity's InsID
    int Cid = 0;   // the entity's ID
    battle::CombatEntity* CombatEntity = nullptr;

private:
    engine::Ticker _logicClock{Interval};
    engine::Ticker _lateClock{Interval};
};

}   // namespace game::battle
