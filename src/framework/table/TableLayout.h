#pragma once

#include "framework/table/CfgArray.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <variant>

namespace game {

// The type of a cell, in the order of CellValue.
enum class ColumnType : uint8_t {
    Int,
    Float,
    String,
    IntArray,
    FloatArray,
    StringArray,
    IntArray2,
    FloatArray2,
    StringArray2
};

using CellValue =
    std::variant<int, float, std::string_view, CfgArray<int>, CfgArray<float>, CfgArray<std::string_view>,
                 CfgArray<CfgArray<int>>, CfgArray<CfgArray<float>>, CfgArray<CfgArray<std::string_view>>>;

struct Column {
    std::string_view Name;
    ColumnType Type;
    uint32_t Offset;   // of the field in the row struct, in bytes
};

// The layout that the build generates next to each row struct (tables/HeroCfg.h), for filling rows and reading them by
// name.
struct TableLayout {
    std::string_view ClassName;   // HeroCfg
    std::string_view TableName;   // Hero
    uint32_t RowSize;
    std::span<const Column> Columns;   // the first one is the key, an Int or a String

    // By the exact name; null if there is no such column.
    const Column* FindColumn(std::string_view name) const;
};

// The field of a row that the column describes.
CellValue ReadField(const void* row, const Column& column);

// A column of a row by its name, for code that gets the name from a table itself. Returns nullopt if there is no such
// column.
template <class Row>
std::optional<CellValue> ReadField(const Row& row, std::string_view columnName) {
    const Column* column = Row::Layout().FindColumn(columnName);
    return column ? std::optional(ReadField(&row, *column)) : std::nullopt;
}

}   // namespace game
