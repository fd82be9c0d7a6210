#pragma once

#include "battle/entity/BaseComponent.h"

namespace game::battle {

// Puts an entity's object on the physics layer of its kind, and on the battle's drawing layer.
class LayerComponent final : public BaseComponent {
public:
    void OnInit() override;
};

}   // namespace game::battle
