#pragma once

#include "battle/entity/CombatEntity.h"

namespace game {
struct XMonsterCfg;
}

namespace game::battle {

class MapEntityAnimatorComponent;

// A pooled object on the map that casts skills. It can't be attacked and never dies.
class MapEntity final : public CombatEntity {
public:
    explicit MapEntity(BaseBattle& battle);

    void OnInit(engine::Node& object, const XMonsterCfg& config);
    void OnActive(const XMonsterCfg& config, engine::Vector3 position);   // the row may differ from life to life
    void OnRelease() override;

    bool IsDead() const override { return false; }

    const XMonsterCfg* Config = nullptr;
    MapEntityAnimatorComponent* AnimatorComponent = nullptr;
};

}   // namespace game::battle
