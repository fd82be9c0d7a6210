#pragma once

#include "battle/entity/state/EntityStateComponent.h"

namespace game::battle {

// A summon is idle until it dies.
class SummonStateComponent final : public EntityStateComponent {
public:
    void OnInit() override;
};

}   // namespace game::battle
