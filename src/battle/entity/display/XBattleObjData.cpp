#include "battle/entity/display/XBattleObjData.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace game::battle {

void XBattleObjData::OnCreated() {
    if (engine::Node* hitPos = Object().Child("HitPos"))
        HitPoint = hitPos;
    else
        engine::Log(engine::LogLevel::Log, "HitPos is null : ", Object().Name());
    if (!AttackPoint) AttackPoint = Object().Child("AttackPos");
}

engine::Node* XBattleObjData::GetFlagRoot() const { return Object().Child("FlagRoot"); }

engine::Node* XBattleObjData::CentralPoint() const { return Object().Child("CentralPoint"); }

}   // namespace game::battle
