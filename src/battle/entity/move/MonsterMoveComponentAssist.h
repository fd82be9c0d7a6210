#pragma once

#include "engine/core/value/Enum.h"
#include "engine/math/Curve.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

namespace game::battle {

ENUM(EMoveAssistType, None, SRoute)

// A clock on a monster's model that runs along a curve while the monster moves, for S-shaped routes. No movement reads
// it yet.
class MonsterMoveComponentAssist : public engine::Component {
public:
    void Init() { tempTime = normallizeTime = curveValue = 0; }
    void OnEnabled() override { Init(); }
    void OnFrame() override;

    EMoveAssistType MoveAssistType = EMoveAssistType::None;
    float RoundTime = 4;   // seconds for the whole curve
    float SRouteRangeMax = 8;
    engine::Curve Route;
    float tempTime = 0, normallizeTime = 0, curveValue = 0;
};
AUTHORED(MonsterMoveComponentAssist, MoveAssistType, RoundTime, SRouteRangeMax, Route)

}   // namespace game::battle
