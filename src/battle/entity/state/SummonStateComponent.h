#pragma once

#include "battle/entity/state/EntityStateComponent.h"

namespace game::battle {

// A summon is idle until it dies.
class SummonStateComponent final : public EntityStateComponent {
public:
    void OnInit() override;
    // Lets it take the walking pose unless its row says that it stands. No summon asks for this yet.
    void AddMoveState();
};

}   // namespace game::battle
