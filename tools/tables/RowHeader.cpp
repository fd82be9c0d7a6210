#include "tools/tables/RowHeader.h"

#include <fmt/format.h>

namespace tools {
namespace {

void Replace(std::string& text, std::string_view mark, std::string_view value) {
    for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + value.size()))
        text.replace(at, mark.size(), value);
}

}   // namespace

std::string MakeRowHeader(std::string_view tableName, const std::vector<TableColumn>& columns) {
    std::string fields, list;
    for (const TableColumn& column : columns) {
        const bool isNumber = column.Type->Name == "int" || column.Type->Name == "float";
        fields += fmt::format("    {} {}{};\n", column.Type->FieldType, column.Name, isNumber ? " = 0" : "");
        list += fmt::format("        {{\"{0}\", ColumnType::{1}, offsetof(@Cfg, {0})}},\n", column.Name,
                            column.Type->TypeName);
    }
    std::string header = R"(// Made from content/tables/@.csv: change the columns there.
#pragma once

#include "framework/table/TableLayout.h"

#include <cstddef>

namespace game {

struct @Cfg {
    using KeyType = $key;

$fields
    static const TableLayout& Layout();
};

inline const TableLayout& @Cfg::Layout() {
    static constexpr Column columns[] = {
$list    };
    static constexpr TableLayout layout{"@Cfg", "@", sizeof(@Cfg), columns};
    return layout;
}

}   // namespace game
)";
    Replace(header, "$fields", fields);
    Replace(header, "$list", list);
    Replace(header, "$key", columns.at(0).Type->FieldType);
    Replace(header, "@", tableName);
    return header;
}

std::string MakeTableList(const std::vector<std::string>& tableNames) {
    std::string includes, calls;
    for (const std::string& name : tableNames) {
        includes += "#include \"tables/" + name + "Cfg.h\"\n";
        calls += "    visit.template operator()<" + name + "Cfg>();\n";
    }
    std::string header = R"(// Made from the list of files in content/tables.
#pragma once

$includes
namespace game {

// ForEachTable([]<class Row>() { ... }) calls the function once for each row type.
template <class Visitor>
void ForEachTable(Visitor&& visit) {
$calls}

}   // namespace game
)";
    Replace(header, "$includes", includes);
    Replace(header, "$calls", calls);
    return header;
}

}   // namespace tools
