/*
 * Turns table rows of skills and fruits into the texts, picture addresses and reward cells that
 * the tree windows share.
 */
#include "features/progress/tree/FruitDisplay.h"

#include "engine/ui/UiComponent.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/rewards/RewardTools.h"

namespace game::FruitDisplay {

std::string SkillText(int skillListId) {
    const SkillListCfg& skill = GetRow<SkillListCfg>(skillListId);
    return Text(skill.SkillText, skill.SkillTextPara / 100);   // from 1/10,000 to percent
}

// Describes the first skill only, so the fruit's row needs at least one.
std::string FruitSkillText(int fruitId) { return SkillText(GetRow<DivineTreeFruitCfg>(fruitId).SkillID[0]); }

std::string QualityPicture(std::string_view stem, int quality) {
    // The stem "tree_star_" with quality 3 gives "tree_star_3" after the common path.
    return PathDF::Common + std::string(stem) + std::to_string(quality);
}

void SetFruitCell(engine::UiObject& cell, int fruitId, int count) {
    // The cast is unchecked, so the cell must be a component.
    RewardTools::SetRewardLabel(static_cast<engine::UiComponent&>(cell), RewardTools::GetRewardShowById(fruitId, count),
                                false);
}

}   // namespace game::FruitDisplay
