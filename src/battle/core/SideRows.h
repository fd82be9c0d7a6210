#pragma once

#include "engine/core/Recycling.h"
#include "framework/table/CellMemory.h"

#include <functional>
#include <map>
#include <string_view>
#include <utility>

namespace game {
struct SkillCfg;
struct XBuffCfg;
}   // namespace game

namespace game::battle {

enum class ESkillModifyFlag { Override = 1, Add = 2 };

// A change of one column. `Value` is written like a table cell; only int and float columns can be added to.
struct SkillModify {
    std::string_view Name;
    ESkillModifyFlag Flag = ESkillModifyFlag::Override;
    std::string_view Value;
};

// Each side's own copy of the skill and buff rows, which its cards and its captain's skill levels change.
//
// A copy keeps its address for the whole battle and is changed in place, so fetch it once and read its columns
// whenever you need them.
class SideRows {
public:
    SideRows();
    ~SideRows();

    // They return null if the table has no such row.
    const SkillCfg* Skill(int playerInsID, int skillID);
    const XBuffCfg* Buff(int playerInsID, int buffID);

    // A later change of a column replaces the earlier one. An unknown row or column, or a value that does not suit the
    // column, is logged and changes nothing.
    void ModifySkill(int playerInsID, int skillID, const SkillModify& change);
    void ModifyBuff(int playerInsID, int buffID, const SkillModify& change);

    // Puts the tables' own values back into all copies.
    void Clear();

private:
    template <class Row>
    using Copies = std::map<std::pair<int, int>, Row, std::less<>,   // by side and row id
                            engine::Recycling<std::pair<const std::pair<int, int>, Row>>>;

    template <class Row>
    Row* CopyOf(Copies<Row>& copies, int playerInsID, int id);
    template <class Row>
    void Modify(Copies<Row>& copies, int playerInsID, int id, const SkillModify& change);

    Copies<SkillCfg> _skills;
    Copies<XBuffCfg> _buffs;
    CellMemory _memory;   // the strings and arrays of changed columns
};

}   // namespace game::battle
