#pragma once

#include "battle/bullet/EarlyWarning.h"

namespace game::battle {

// A beam that keeps pointing at an object. Its children are Laser_Front, Laser_Mid and Laser_Back; the middle one has a
// box collider and the LaserWiringBullet that hits. No skill shows one yet.
class LaserWiring : public engine::Component {
public:
    void Show(BaseSkill& skill);
    void Hide() { SetLaserEnable(false); }
    void SetLaserEnable(bool isEnabled);
    engine::Vector3 GetTargetPos() const;   // two units above the target, which must be set

    void OnCreated() override;
    void OnFrame() override;

    engine::Ref<engine::Node> Target;

private:
    BeamParts _parts;
};
AUTHORED(LaserWiring, Target)

}   // namespace game::battle
