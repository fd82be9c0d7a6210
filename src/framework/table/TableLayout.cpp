#include "framework/table/TableLayout.h"

namespace game {
namespace {

template <class T>
CellValue Read(const void* field) {
    return *static_cast<const T*>(field);
}

}   // namespace

const Column* TableLayout::FindColumn(std::string_view name) const {
    const auto found = std::ranges::find(Columns, name, &Column::Name);
    return found == Columns.end() ? nullptr : &*found;
}

CellValue ReadField(const void* row, const Column& column) {
    const void* field = static_cast<const std::byte*>(row) + column.Offset;
    switch (column.Type) {
        case ColumnType::Int:
            return Read<int>(field);
        case ColumnType::Float:
            return Read<float>(field);
        case ColumnType::String:
            return Read<std::string_view>(field);
        case ColumnType::IntArray:
            return Read<CfgArray<int>>(field);
        case ColumnType::FloatArray:
            return Read<CfgArray<float>>(field);
        case ColumnType::StringArray:
            return Read<CfgArray<std::string_view>>(field);
        case ColumnType::IntArray2:
            return Read<CfgArray<CfgArray<int>>>(field);
        case ColumnType::FloatArray2:
            return Read<CfgArray<CfgArray<float>>>(field);
        case ColumnType::StringArray2:
            return Read<CfgArray<CfgArray<std::string_view>>>(field);
    }
    return 0;
}

}   // namespace game
