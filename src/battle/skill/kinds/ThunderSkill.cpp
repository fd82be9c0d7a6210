#include "battle/skill/kinds/ThunderSkill.h"

#include "battle/entity/CombatEntity.h"

namespace game::battle {

engine::Task<> ThunderSkill::Execute() {
    OnBeginAttack();
    co_await Prepare();
    StartChain(OtherCamp(Owner->Camp), 0, GetLinkCount() + Owner->GetAttValue(AttrType::BulletCatapultCount));
}

void ThunderSkill::Strike(CombatEntity& target, int times) {
    OnCollisionEnter(*Owner, target, float(int64_t(Owner->GetAttValue(AttrType::CatapultDmgInc)) * times) / 10000.f);
    UpdateEntityDir(&target);
}

}   // namespace game::battle
