/*
 * Adds two component kinds itself, the launcher and the collider tool, then calls the effect,
 * entity, bullet, board and view registrars in turn, so that start-up needs a single call for
 * them.
 */
#include "battle/RegisterBattle.h"

#include "battle/board/RegisterBoard.h"
#include "battle/bullet/RegisterBullets.h"
#include "battle/core/ParticalColliderTool.h"
#include "battle/effect/RegisterEffects.h"
#include "battle/entity/EntityFactory.h"
#include "battle/flow/XGameLauncher.h"
#include "battle/view/RegisterViews.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {

void RegisterBattle() {
    engine::ComponentKinds::Add<XGameLauncher>();
    engine::ComponentKinds::Add<ParticalColliderTool>();
    RegisterEffects();
    RegisterEntityComponents();
    RegisterBullets();
    RegisterBoard();
    RegisterBattleViews();
}

}   // namespace game::battle
