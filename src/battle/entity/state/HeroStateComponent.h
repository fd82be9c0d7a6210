#pragma once

#include "battle/entity/state/EntityStateComponent.h"

namespace game::battle {

// A hero is idle until he dies, or falls asleep when his energy is used up.
class HeroStateComponent final : public EntityStateComponent {
public:
    void OnInit() override;

private:
    void EnterIdle();
    void SetAsleep(bool isAsleep);
};

}   // namespace game::battle
