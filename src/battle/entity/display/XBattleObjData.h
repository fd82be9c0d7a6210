#pragma once

#include "engine/core/Ref.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

namespace game::battle {

// Names the points of a model that skills aim from and at. A point that the model lacks is its object's position.
class XBattleObjData : public engine::Component {
public:
    void OnCreated() override;

    engine::Node* GetFlagRoot() const;   // the child "FlagRoot"

    engine::Ref<engine::Node> AnchorPoint;   // the feet
    engine::Ref<engine::Node> AttackPoint;   // unless set, the child "AttackPos"
    engine::Ref<engine::Node> HitPoint;      // the child "HitPos", if there is one

    // Nothing in the game calls this yet.
    engine::Node* CentralPoint() const;   // the child of that name
};
AUTHORED(XBattleObjData, AnchorPoint, AttackPoint, HitPoint)

}   // namespace game::battle
