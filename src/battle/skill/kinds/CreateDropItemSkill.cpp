/*
 * Builds the description of one pearl from the skill row and leaves its creation to the entity
 * manager, all without waiting. The pearl lies at the owner's anchor, and its look and pickup
 * effect depend on the owner's quality.
 */
#include "battle/skill/kinds/CreateDropItemSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/AttributeChange.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/drop/DropItemNew.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "tables/SkillCfg.h"

namespace game::battle {

engine::Task<> CreateDropItemSkill::Execute() {
    const CfgArray<float> params = Config().TypeParams;
    // The upper limit also protects `amount`, which has room for the three values after the first
    // two.
    if (params.size() < 2 || params.size() > 5) {
        engine::Log(engine::LogLevel::Error, "Skill ", ID, " needs two to five TypeParams for its pearl");
        return {};
    }
    std::array<int, 3> amount{};
    // Values left out stay 0: parameters [7, 2, 150] give the amount {150, 0, 0}.
    for (size_t index = 2; index < params.size(); ++index) amount[index - 2] = engine::ToInt(params[index]);

    const bool isGreat = Owner->Quality > 4;
    DropItemNewInfo pearl;
    pearl.AttrType = AttrType(engine::ToInt(params[0]));
    // Worked out now with the owner on both sides, so later changes to the owner don't alter the
    // pearl.
    pearl.Value = XCommonTools::GetAttrByParam(std::span<const int>(amount), {}, Owner, Owner);
    pearl.Position = Owner->AnchorPosition();
    pearl.ChildName = "pearl";
    pearl.Animation = isGreat ? "idle1" : "idle2";
    pearl.RoundCD = engine::ToInt(params[1]);
    pearl.ExecuteEffect = isGreat ? 179 : 178;
    Battle().Entities().CreateDropItemNew(pearl);
    return {};
}

}   // namespace game::battle
