/*
 * Gives each side private copies of skill and buff rows, made from the table on first request and
 * kept by side and row id. Reads and changes both go through CopyOf, so a change also shows
 * through pointers fetched earlier. An added value is worked out from the table's row, not from
 * the copy's current one.
 */
#include "battle/core/SideRows.h"

#include "engine/core/Log.h"
#include "framework/table/CellParser.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/XBuffCfg.h"

namespace game::battle {

using engine::Log;
using engine::LogLevel;

namespace {

template <class Row>
const Row* TableRow(int id) {
    return AllRows<Row>().Find(id);
}

template <class Number>
void AddTableValue(void* field, const void* tableRow, const Column& column) {
    *static_cast<Number*>(field) += std::get<Number>(ReadField(tableRow, column));
}

}   // namespace

SideRows::SideRows() = default;
SideRows::~SideRows() = default;

template <class Row>
Row* SideRows::CopyOf(Copies<Row>& copies, int playerInsID, int id) {
    const std::pair key(playerInsID, id);
    if (const auto found = copies.find(key); found != copies.end()) return &found->second;
    const Row* row = TableRow<Row>(id);
    // Map entries don't move when others are added, so the pointers handed out stay valid.
    return row ? &copies.emplace(key, *row).first->second : nullptr;
}

template <class Row>
void SideRows::Modify(Copies<Row>& copies, int playerInsID, int id, const SkillModify& change) {
    Row* copy = CopyOf(copies, playerInsID, id);
    if (!copy) return Log(LogLevel::Error, Row::Layout().TableName, " has no row ", id, " to change");
    const Column* column = Row::Layout().FindColumn(change.Name);
    if (!column) return Log(LogLevel::Error, "未找到字段", change.Name);
    const bool adds = change.Flag == ESkillModifyFlag::Add;
    if (adds && column->Type != ColumnType::Int && column->Type != ColumnType::Float)
        return Log(LogLevel::Error, "加法修正，字段类型错误");

    // The work is done on a scratch row, so a value that fails to convert leaves the row in use
    // untouched.
    Row changed = *copy;
    void* field = reinterpret_cast<std::byte*>(&changed) + column->Offset;
    try {
        if (!ConvertCell(_memory.Add(change.Value), column->Type, field, _memory)) throw CellError("expected a number");
    } catch (const CellError& error) {
        return Log(LogLevel::Error, Row::Layout().TableName, " ", id, ", ", change.Name, ": ", error.what());
    }
    // The field holds only the converted change by now. With 100 in the table, adding 20 gives
    // 120, and adding 30 later gives 130, not 150.
    if (adds && column->Type == ColumnType::Int) AddTableValue<int>(field, TableRow<Row>(id), *column);
    if (adds && column->Type == ColumnType::Float) AddTableValue<float>(field, TableRow<Row>(id), *column);
    *copy = changed;
}

const SkillCfg* SideRows::Skill(int playerInsID, int skillID) { return CopyOf(_skills, playerInsID, skillID); }

const XBuffCfg* SideRows::Buff(int playerInsID, int buffID) { return CopyOf(_buffs, playerInsID, buffID); }

void SideRows::ModifySkill(int playerInsID, int skillID, const SkillModify& change) {
    Modify(_skills, playerInsID, skillID, change);
}

void SideRows::ModifyBuff(int playerInsID, int buffID, const SkillModify& change) {
    Modify(_buffs, playerInsID, buffID, change);
}

void SideRows::Clear() {
    // Assigning in place, instead of emptying the map, keeps fetched pointers valid. A key exists
    // only if its row was found once, which is why the lookup isn't tested.
    for (auto& [key, copy] : _skills) copy = *TableRow<SkillCfg>(key.second);
    for (auto& [key, copy] : _buffs) copy = *TableRow<XBuffCfg>(key.second);
}

}   // namespace game::battle
