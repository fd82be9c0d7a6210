/*
 * Turns the text cells of the Global table into numbers. GlobalCfgs indexes the rows by key at
 * first use, Text picks one cell from the first group of a row, the parser reads it, and OrLogged
 * turns a failure into a log entry and a 0. GlobalInts walks a whole group by itself and shares
 * only the index, the parser and OrLogged.
 */
#include "data/DataManager.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/text/Parse.h"
#include "framework/table/TableManager.h"

namespace game {
namespace {

// Empty for an unknown key, a row without groups or a place past the end, so all three reach
// OrLogged as text without a number.
std::string_view Text(std::string_view key, size_t place) {
    const GlobalCfg* const* row = DataManager::GlobalCfgs().Find(key);
    return row && !(*row)->Num.empty() && place < (*row)->Num[0].size() ? (*row)->Num[0][place] : std::string_view();
}

template <class Number>
Number OrLogged(std::optional<Number> number, std::string_view key) {
    if (!number) engine::Log(engine::LogLevel::Error, "the table Global has no number for ", key);
    return number.value_or(0);
}

}   // namespace

const engine::OrderedMap<std::string, const GlobalCfg*>& DataManager::GlobalCfgs() {
    static engine::PerRun<engine::OrderedMap<std::string, const GlobalCfg*>> rows;
    if (rows->empty())   // also if it was first read before the tables were loaded
        for (const GlobalCfg& row : TableManager::Ins().GetTable<GlobalCfg>()) rows->Add(row.Key, &row);
    return *rows;
}

int DataManager::GlobalInt(std::string_view key, size_t place) {
    return OrLogged(engine::ParseInt(Text(key, place)), key);
}

float DataManager::GlobalFloat(std::string_view key, size_t place) {
    return OrLogged(engine::ParseFloat(Text(key, place)), key);
}

std::vector<int> DataManager::GlobalInts(std::string_view key, size_t group) {
    const GlobalCfg* row = GlobalCfgs().Get(key);
    std::vector<int> numbers;
    if (!row) engine::Log(engine::LogLevel::Error, "the table Global has no number for ", key);
    // A cell that cannot be read keeps its place as 0: "5", "x", "7" gives 5, 0, 7. A missing
    // group is not logged, unlike a missing row.
    if (row && group < row->Num.size())
        for (const std::string_view text : row->Num[group]) numbers.push_back(OrLogged(engine::ParseInt(text), key));
    return numbers;
}

}   // namespace game
