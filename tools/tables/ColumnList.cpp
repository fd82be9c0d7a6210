#include "tools/tables/ColumnList.h"

#include <algorithm>

namespace tools {
namespace {

constexpr CellType types[] = {
    {"int", "int", "Int", game::ColumnType::Int},
    {"float", "float", "Float", game::ColumnType::Float},
    {"string", "std::string_view", "String", game::ColumnType::String},
    {"int[]", "CfgArray<int>", "IntArray", game::ColumnType::IntArray},
    {"float[]", "CfgArray<float>", "FloatArray", game::ColumnType::FloatArray},
    {"string[]", "CfgArray<std::string_view>", "StringArray", game::ColumnType::StringArray},
    {"int[][]", "CfgArray<CfgArray<int>>", "IntArray2", game::ColumnType::IntArray2},
    {"float[][]", "CfgArray<CfgArray<float>>", "FloatArray2", game::ColumnType::FloatArray2},
    {"string[][]", "CfgArray<CfgArray<std::string_view>>", "StringArray2", game::ColumnType::StringArray2},
};

struct HeaderCell {
    std::string_view Text;
    int Column;
};

std::vector<HeaderCell> TakeLine(std::string_view& text) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    std::vector<HeaderCell> cells;
    for (size_t begin = 0; begin <= line.size();) {
        const size_t end = std::min(line.find('^', begin), line.size());
        cells.push_back({line.substr(begin, end - begin), int(begin) + 1});
        begin = end + 1;
    }
    return cells;
}

bool IsFieldName(std::string_view name) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    return !name.empty() && isLetter(name[0]) &&
           std::ranges::all_of(name, [&](char c) { return isLetter(c) || isDigit(c); });
}

std::string Lower(std::string_view name) {
    std::string lower(name);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    return lower;
}

std::string Quoted(std::string_view text) { return "\"" + std::string(text) + "\""; }

}   // namespace

std::vector<TableColumn> ReadColumns(const std::string& file, std::string_view text, std::vector<Fault>& faults) {
    const std::vector<HeaderCell> names = TakeLine(text);
    const std::vector<HeaderCell> typeNames = TakeLine(text);
    if (names.size() != typeNames.size())
        faults.push_back({file, 2, 1,
                          std::to_string(names.size()) + " columns are named, but " + std::to_string(typeNames.size()) +
                              " have a type"});

    std::vector<TableColumn> columns;
    std::vector<std::string> seen;
    for (size_t i = 0; i < std::min(names.size(), typeNames.size()); ++i) {
        const auto& [name, nameColumn] = names[i];
        const auto type = std::ranges::find(types, typeNames[i].Text, &CellType::Name);
        if (!IsFieldName(name)) faults.push_back({file, 1, nameColumn, Quoted(name) + " can't name a column"});
        if (std::ranges::find(seen, Lower(name)) != seen.end())
            faults.push_back({file, 1, nameColumn, "there is a second column " + Quoted(name)});
        seen.push_back(Lower(name));
        if (type == std::end(types)) {
            faults.push_back({file, 2, typeNames[i].Column,
                              "unknown type " + Quoted(typeNames[i].Text) +
                                  "; there are int, float, string and arrays of them: int[], int[][] ..."});
            continue;
        }
        columns.push_back({std::string(name), type});
    }
    if (!columns.empty() && columns[0].Type->Name != "int" && columns[0].Type->Name != "string")
        faults.push_back({file, 2, 1, "the first column is the key: an int or a string"});
    return columns;
}

}   // namespace tools
