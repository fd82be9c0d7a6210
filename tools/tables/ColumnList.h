#pragma once

#include "framework/table/TableLayout.h"

#include <string>
#include <string_view>
#include <vector>

namespace tools {

// A fault in an authored file, in the form that compilers use and editors jump to. Line and column count from 1.
struct Fault {
    std::string File;
    int Line;
    int Column;
    std::string Text;

    std::string Message() const {
        return File + ":" + std::to_string(Line) + ":" + std::to_string(Column) + ": error: " + Text;
    }
};

// A type that line 2 of a table can name.
struct CellType {
    std::string_view Name;        // int[]
    std::string_view FieldType;   // in the row struct: CfgArray<int>
    std::string_view TypeName;    // IntArray
    game::ColumnType Type;
};

struct TableColumn {
    std::string Name;
    const CellType* Type;
};

// The columns of a table from its first two lines, names and types. Faults are added to `faults`.
std::vector<TableColumn> ReadColumns(const std::string& file, std::string_view text, std::vector<Fault>& faults);

}   // namespace tools
