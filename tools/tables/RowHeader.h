#pragma once

#include "tools/tables/ColumnList.h"

namespace tools {

// The text of tables/<Table>Cfg.h: the row struct with its layout.
std::string MakeRowHeader(std::string_view tableName, const std::vector<TableColumn>& columns);

// The text of tables/AllTables.h, for code that walks every table.
std::string MakeTableList(const std::vector<std::string>& tableNames);

}   // namespace tools
