/*
 * Adds the board's component types to the engine's registry, one method of Mapconfig under a name,
 * and then the tasks that RegisterAITasks brings.
 */
#include "battle/board/RegisterBoard.h"

#include "battle/board/AIBehaviors.h"
#include "battle/board/AITasks.h"
#include "battle/board/HPAction.h"
#include "battle/board/MapLayout.h"
#include "battle/board/Mapconfig.h"
#include "battle/board/SpawnPoints.h"
#include "battle/board/TileFloor.h"
#include "battle/core/PathPoint.h"
#include "battle/entity/TileConfig.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {

void RegisterBoard() {
    using engine::ComponentKinds;
    ComponentKinds::Add<AIBehaviors>();
    ComponentKinds::Add<HPAction>();
    ComponentKinds::Add<MapLayout>();
    ComponentKinds::Add<Mapconfig>();
    ComponentKinds::Add<PathPoint>();
    ComponentKinds::Add<SpawnPoints>();
    ComponentKinds::Add<TileConfig>();
    ComponentKinds::Add<TileFloor>();
    // The operation is registered under this string, so a new name for the method must leave the
    // string as it is.
    ComponentKinds::AddOperation("OnAnimEnd", &Mapconfig::OnAnimEnd);
    RegisterAITasks();
}

}   // namespace game::battle
