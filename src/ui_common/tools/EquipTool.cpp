#include "ui_common/tools/EquipTool.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/AttributeCfg.h"
#include "tables/SkillListCfg.h"

#include <cmath>

namespace game::EquipTool {

std::string GetAddAttrValue(int addType, int attrType, int value, bool isAbsolute) {
    const double amount = std::abs(double(value));
    const std::string sign = isAbsolute ? "" : value < 0 ? "-" : "+";
    switch (addType * attrType) {
        case 0:
            return sign + engine::Format("{0:0.##}%", amount / 100);
        case 1:
            return sign + engine::Format("{0:0.##}", amount);
        default:
            return sign;
    }
}

std::string GetDetailShowWithSkillListId(int skillListId, bool useTextCfg, bool onlyValue) {
    const auto* row = FindRow<SkillListCfg>(skillListId);
    if (row && useTextCfg && !row->SkillText.empty()) return Text(row->SkillText);

    const auto* attribute =
        row && !row->AttributePara.empty() ? FindRow<AttributeCfg>(row->AttributePara[0][0]) : nullptr;
    if (!attribute) {
        engine::Log(engine::LogLevel::Error, "检查SkillListCfg表中", skillListId, "的AttributePara字段");
        return {};
    }
    const CfgArray<int>& bonus = row->AttributePara[0];
    const std::string value = GetAddAttrValue(bonus[1], attribute->Flag, bonus[2], false);
    return onlyValue ? value : Text(attribute->Text) + "  " + value;
}

}   // namespace game::EquipTool
