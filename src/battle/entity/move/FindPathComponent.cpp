#include "battle/entity/move/FindPathComponent.h"

#include "battle/entity/CombatEntity.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace game::battle {

void FindPathComponent::OnInit() { _finder = Entity->EntityObj->GetOrAdd<engine::PathFinder>(); }

void FindPathComponent::FindPath(engine::Vector3 target, engine::Callback<void(const engine::FoundPath&)> callback) {
    if (!_finder) return;
    _finder->Path(Entity->Position(), target, [life = EntityRef(Entity), callback](const engine::FoundPath& path) {
        if (path.HasError) engine::Log(engine::LogLevel::Warning, "OnPathComplete error = True");
        if (life && callback) callback(path);
    });
}

}   // namespace game::battle
