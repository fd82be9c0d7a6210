#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "tables/SkillCfg.h"

namespace game::battle {

std::vector<CellBuffSkill> SkillComponent::GetCellBuffSkills() const {
    std::vector<CellBuffSkill> found;
    for (const SkillList* skills : {&_skillList, &_passiveSkillList})
        for (const auto& skill : *skills) {
            if (skill->Kind() != ESkillType::GainBuff || skill->Config().BuffId.empty()) continue;
            const CfgArray<int> effects = skill->GetSkillEffectCfg();
            found.push_back({skill->Config().BuffId[0], skill->InsID, effects.empty() ? 0 : effects[0]});
        }
    return found;
}

}   // namespace game::battle
