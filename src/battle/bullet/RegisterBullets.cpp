#include "battle/bullet/RegisterBullets.h"

#include "battle/bullet/AreaShots.h"
#include "battle/bullet/Automators.h"
#include "battle/bullet/CurvedShots.h"
#include "battle/bullet/EarlyWarning.h"
#include "battle/bullet/Explosion.h"
#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/Movers.h"
#include "battle/bullet/NestingShots.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/bullet/PhysicsShots.h"
#include "battle/bullet/SpreadPattern.h"
#include "battle/bullet/StraightShots.h"
#include "battle/bullet/hit/RegisterHitObjects.h"
#include "battle/bullet/laser/RegisterLasers.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {

namespace {

template <class... Kinds>
void Add() {
    (engine::ComponentKinds::Add<Kinds>(), ...);
}

}   // namespace

void RegisterBullets() {
    Add<GlobalShotManager, GlobalShotBank, OnScreenDisplay, EarlyWarning>();
    Add<NewBulletGroup, SpreadPattern, FullPresetSwitcher, FireBullet, FireExpanding>();
    Add<AutomateLinear, AutomateStepped, TurretFollower, SinePath, CustomPath>();
    Add<Explosion, BlastAnimBase, BlastMissile, BulletRotationSelt, ScaleChange, DamagerBody>();

    Add<ShotNonPhysics, ShotLinearNonPhysics, ShotSpindrift, ShotSnake, ShotRetention, ShotBoomerang,
        ShotBoomerangDerive, ShotAccelerating, ShotSpeedWave, ShotReAngle>();
    Add<ShotBezier, ShotParabola, ShotHoming>();
    Add<ShotLinearPhysics, ShotBouncyPhysics, ShotBurstPhysics, ShotGravitational, ShotGravitationalBullet,
        ShotHomingInertial>();
    Add<ShootArea, ShotSpike, ShotScreenFrozen, ShotExplode>();
    Add<ShotExploding, ShotParticleExplodeOnHit, ShotEmitPattern>();
    RegisterLasers();
    RegisterHitObjects();
}

}   // namespace game::battle
