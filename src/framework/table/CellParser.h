#pragma once

#include "framework/table/CellMemory.h"
#include "framework/table/TableLayout.h"

#include <stdexcept>
#include <string_view>

namespace game {

// A cell that breaks the format; says what was expected.
struct CellError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Converts a cell into a row's field of the given type. Arrays are made in `memory`; texts stay views of `cell`.
//
//     7             Int, Float     3;5;8        an array
//     any text      String         3;5|8;10     an array of arrays
//
// Returns false if a single number is expected and the cell holds none; the field is then 0. In an array that throws
// CellError. An empty cell is an empty array.
bool ConvertCell(std::string_view cell, ColumnType type, void* field, CellMemory& memory);

}   // namespace game
