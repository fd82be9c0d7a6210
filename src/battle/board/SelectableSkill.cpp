/*
 * Turns a card's row into what the selection window shows. The constructor fills the fields, and
 * CardDescription chooses by effect type which numbers go into the translated text.
 */
#include "battle/board/SelectableSkill.h"

#include "battle/board/SkillListDefine.h"
#include "engine/text/Format.h"
#include "engine/text/Parse.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "tables/SkillListCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

// "5;10#20" gives 20. Without a separator npos + 1 wraps to 0, so the whole text is parsed; what
// is not a number gives 0.
int LastNumberOf(std::string_view cells) {
    return engine::ParseInt(cells.substr(cells.find_last_of(";|#") + 1)).value_or(0);
}

}   // namespace

SelectableSkill::SelectableSkill(const SkillListCfg& card, std::string left)
    : Id(card.ID),
      Icon(PathDF::Common + card.SkillIcon),
      Bg("ui://X_SkillSelectionWin/bg_" + std::to_string(card.SkillQuality)),
      Name(Text(card.SkillName)),
      Desc(CardDescription(card)),
      Left(std::move(left)),
      Star(std::max(card.SkillStar, 1)) {}

std::string CardDescription(const SkillListCfg& card) {
    const std::string text = Text(card.SkillText);
    const CfgArray<int> effect = card.SkillEffectType;
    // The code below reads the first element of both, so a row that lacks either shows its text
    // unfilled.
    if (effect.empty() || card.AttributePara.empty()) return text;

    const int amount = card.AttributePara[0].back();
    // Offers the value in three scales, so that 2500 arrives as 2500, 0.25 and 2.5.
    const auto withUnits = [&](int value) { return engine::Format(text, value, value / 10000.0, value / 1000.0); };
    switch (ESkillEffctType(effect[0])) {
        case ESkillEffctType::Attack:
        case ESkillEffctType::Defense:
            return engine::Format(text, amount, effect[2]);
        case ESkillEffctType::UpgradePirate:
            return engine::Format(text, amount, effect[3]);
        case ESkillEffctType::MoreSelect:
            return engine::Format(text, amount + 1);
        case ESkillEffctType::RandomHero:
            // The upper bound is shown one lower, so 1 and 4 read as 1 and 3. The max keeps equal
            // bounds, such as 2 and 2, from reading as 2 and 1.
            return engine::Format(text, effect[1], std::max(effect[1], effect[2] - 1), effect[3]);
        case ESkillEffctType::ChangeSkillField:
        case ESkillEffctType::ChangeBuffField:
            return withUnits(LastNumberOf(card.SkillEffectPara2));
        default:
            return withUnits(amount);
    }
}

}   // namespace game::battle
