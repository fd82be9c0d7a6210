#pragma once

#include "battle/entity/BaseComponent.h"
#include "engine/ai/PathFinder.h"
#include "engine/core/Callback.h"

namespace game::battle {

// Asks the engine's path finder for a way from the entity to a target. No kind of entity adds it yet.
class FindPathComponent final : public BaseComponent {
public:
    void OnInit() override;
    // The callback is dropped if the entity's life ends first.
    void FindPath(engine::Vector3 target, engine::Callback<void(const engine::FoundPath&)> callback);

private:
    engine::Ref<engine::PathFinder> _finder;
};

}   // namespace game::battle
