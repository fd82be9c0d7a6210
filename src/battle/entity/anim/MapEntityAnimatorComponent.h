#pragma once

#include "battle/entity/anim/EntityAnimatorComponent.h"

namespace game::battle {

// Animates objects on the map, which only ever attack.
class MapEntityAnimatorComponent final : public EntityAnimatorComponent {
public:
    void SetAttack() { SetTrigger(AnimationDefine::ESkillAnimDefine::Attack); }
};

}   // namespace game::battle
