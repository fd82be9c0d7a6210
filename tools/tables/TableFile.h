#pragma once

#include "framework/table/CellMemory.h"
#include "tools/tables/ColumnList.h"

namespace tools {

struct AuthoredCell {
    std::string_view Text;
    int Line;
    int Column;   // in characters, from 1
};

// A table's source file, with the position of every cell. Anything that the game would read differently from what the
// author meant is a fault.
class TableFile {
public:
    TableFile(std::string file, std::string name, std::string text, std::vector<Fault>& faults);
    TableFile(const TableFile&) = delete;
    TableFile& operator=(const TableFile&) = delete;

    // Position of the column in a row, -1 if there is none of that name.
    int FindColumn(std::string_view name) const;

    // Returns the text that the game reads: cells that continue the one above are written out.
    std::string Packed() const;

    const std::string File;   // as messages show it
    const std::string Name;   // Hero
    const std::string Text;   // as it was written

    std::vector<TableColumn> Columns;
    std::vector<std::vector<AuthoredCell>> Rows;   // each has a cell for every column, written out

private:
    struct Continued {
        std::string_view Authored, Whole;
    };

    void ReadRows(std::vector<Fault>& faults);
    void WriteOutLists(std::vector<AuthoredCell>& row);
    void CheckRow(const std::vector<AuthoredCell>& row, std::vector<Fault>& faults);
    void CheckKeys(std::vector<Fault>& faults);

    game::CellMemory _memory;
    std::vector<Continued> _continued;   // in the order of the text
};

}   // namespace tools
