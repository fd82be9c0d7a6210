#pragma once

#include "battle/entity/BaseComponent.h"

namespace game::battle {

// Makes a hero unbeatable, for good or for a time.
class InvincibleFrameComponent final : public BaseComponent {
public:
    void SetInvinciblee(bool isInvincible);   // counts, so calls must pair up
    void OnFixedUpdate() override;

    // Nothing in the game calls this yet.
    void SetInvincibleeForTime(int millisecond);

private:
    float _remainingTime = 0;
};

}   // namespace game::battle
