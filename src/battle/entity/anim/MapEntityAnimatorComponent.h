#pragma once

#include "battle/entity/anim/EntityAnimatorComponent.h"

namespace game::battle {

// Animates objects on the map, which only ever attack.
class MapEntityAnimatorComponent final : public EntityAnimatorComponent {
public:
    void SetAttack() { SetTrigger(AnimationDefine::ESkillAnimDefine::Attack); }
    int PlayAttackAnim(int /*count*/, std::string_view /*skillAnim*/, float /*speed*/) override {
        return SetAttack(), 0;
    }
};

}   // namespace game::battle
