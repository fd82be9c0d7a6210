#pragma once

#include "engine/scene/Component.h"

namespace game::battle {

class BaseSkill;

// The trigger of a LaserWiring: it hits an enemy each time he enters, for as long as the skill exists.
class LaserWiringBullet : public engine::Component {
public:
    void Init(BaseSkill& skill);

    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

private:
    engine::Ref<BaseSkill> _bulletSkill;
};

}   // namespace game::battle
