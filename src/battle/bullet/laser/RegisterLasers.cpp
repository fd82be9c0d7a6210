/*
 * Adds the laser components that a template may name to ComponentKinds, with one call for each
 * type.
 */
#include "battle/bullet/laser/RegisterLasers.h"

#include "battle/bullet/laser/HeldLasers.h"
#include "battle/bullet/laser/LaserWiring.h"
#include "battle/bullet/laser/LineLasers.h"
#include "battle/bullet/laser/ShotCollision.h"
#include "battle/bullet/laser/TurningLasers.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {

// A new laser component that templates use needs a line here. ShotLaserPacket has none, because
// ShotLaser adds it in code when the firing stops and Launch fills it from the laser.
void RegisterLasers() {
    using engine::ComponentKinds;
    ComponentKinds::Add<LaserWiring>();
    ComponentKinds::Add<ShotCollision>();
    ComponentKinds::Add<ShotCollisionDamage>();
    ComponentKinds::Add<ShotHoldBigLaser>();
    ComponentKinds::Add<ShotHoldLaser>();
    ComponentKinds::Add<ShotHoldLaserData>();
    ComponentKinds::Add<ShotHoldLaserEffect>();
    ComponentKinds::Add<ShotHoldLaserEffectData>();
    ComponentKinds::Add<ShotLaser>();
    ComponentKinds::Add<ShotLaserFollow>();
    ComponentKinds::Add<ShotLaserMask>();
    ComponentKinds::Add<ShotLaserSelf>();
    ComponentKinds::Add<ShotRotateLaser>();
}

}   // namespace game::battle
