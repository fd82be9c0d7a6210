/*
 * Adds the hit components to the engine's register of component kinds. RepelTrigger is absent
 * because its pure virtual Resize keeps it from being created by itself, so its box and circle
 * variants are listed instead. A new hit component needs its own line here.
 */
#include "battle/bullet/hit/RegisterHitObjects.h"

#include "battle/bullet/hit/HitObjects.h"
#include "battle/bullet/hit/HitShots.h"
#include "battle/bullet/hit/LaserWiringBullet.h"
#include "battle/bullet/hit/ThrownBullet.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {

void RegisterHitObjects() {
    using engine::ComponentKinds;
    ComponentKinds::Add<BattleElementTrigger>();
    ComponentKinds::Add<BoxRepelTrigger>();
    ComponentKinds::Add<CheckBattleActionOnBullet>();
    ComponentKinds::Add<CircleRepelTrigger>();
    ComponentKinds::Add<DelayPeriodBullet>();
    ComponentKinds::Add<GradualBullet>();
    ComponentKinds::Add<LaserWiringBullet>();
    ComponentKinds::Add<MeleeWeapon>();
    ComponentKinds::Add<ShootAesorb>();
    ComponentKinds::Add<ThrownBullet>();
    ComponentKinds::Add<TrapBullet>();
    ComponentKinds::Add<WuRanBullet>();
}

}   // namespace game::battle
