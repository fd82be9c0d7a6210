#pragma once

#include "framework/table/CellMemory.h"
#include "framework/table/TableLayout.h"

#include <vector>

namespace game {

// Reads the rows of a table text one by one. Csv and ConvertCell say what a row means; as tables have hundreds of
// thousands of cells, plain ones are read here in a faster way, with the same result.
class RowReader {
public:
    // `columns` has the field for each cell of a line, or null. Rows point into the text and the memory.
    RowReader(std::string_view text, std::vector<const Column*> columns, CellMemory& memory)
        : _text(text), _end(text.data() + text.size()), _columns(std::move(columns)), _memory(memory) {}

    // Reads the first row of `rest`, a part of the text, and advances past it. Returns false if the row has no key. On
    // an error it throws CellError and doesn't advance.
    bool Read(std::string_view& rest, std::byte* row) const;

private:
    const char* ReadPlain(const char* next, std::byte* row, bool& hasKey) const;
    const char* ReadPlain(const char* cell, const Column& column, std::byte* row) const;
    const char* ReadNumber(const char* cell, int& field) const;
    const char* ReadNumber(const char* cell, float& field) const;
    const char* ReadNumbers(const char* cell, CfgArray<int>& field) const;
    const char* FindSeparator(const char* next) const;
    bool ReadAny(std::string_view& rest, std::byte* row) const;
    bool Convert(std::string_view cell, const Column& column, std::byte* row) const;

    std::string_view _text;
    const char* _end;
    std::vector<const Column*> _columns;
    CellMemory& _memory;
};

}   // namespace game
