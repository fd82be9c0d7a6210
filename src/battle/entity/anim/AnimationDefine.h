/*
 * Holds the names through which the animator components set parameters and fire attacks on a
 * model's animator.
 */
#pragma once

#include "engine/core/event/EventName.h"

#include <array>
#include <string_view>

namespace game::battle::AnimationDefine {

// The parameters of a model's animator.
struct EAnimationParmeters {
    // These four are fired as triggers, while the six below are switched as booleans and AnimSpeed
    // is a float.
    static constexpr engine::EventName Born = "Born", Hit = "Hit", Jump = "Jump", Resurrection = "Resurrection";
    static constexpr engine::EventName Walk = "Walk", Rush = "Rush", Snake = "Snake", Die = "Die", Pose = "Pose",
                                       Stop = "Stop";
    static constexpr engine::EventName AnimSpeed = "AnimSpeed";
};

// The triggers that a skill's row can name.
struct ESkillAnimDefine {
    static constexpr std::string_view Attack = "Attack";
    // The order matters: attackClips and _attackLengths are matched to it by index, so a new
    // trigger needs its clip at the same place.
    static constexpr std::array<std::string_view, 6> All = {Attack,           "SpecialAttack1", "SpecialAttack2",
                                                            "SpecialAttack3", "SpecialAttack4", "SpecialAttack5"};
};

}   // namespace game::battle::AnimationDefine
