#include "battle/entity/display/XBattleObjData.h"

#include "engine/scene/Node.h"

namespace game::battle {

void XBattleObjData::OnCreated() {
    if (engine::Node* hitPos = Object().Child("HitPos")) HitPoint = hitPos;
    if (!AttackPoint) AttackPoint = Object().Child("AttackPos");
}

engine::Node* XBattleObjData::GetFlagRoot() const { return Object().Child("FlagRoot"); }

engine::Node* XBattleObjData::CentralPoint() const { return Object().Child("CentralPoint"); }

}   // namespace game::battle
