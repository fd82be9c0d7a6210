/*
 * Converts the text of one table cell into a typed field. ConvertCell picks the C++ type for the
 * column, and the Read overloads do the work, calling each other for the elements of arrays and of
 * arrays within arrays. A lone number that can't be read is reported by the return value, one
 * inside an array by an exception.
 */
#include "framework/table/CellParser.h"

#include "engine/text/Parse.h"

#include <fmt/format.h>

namespace game {
namespace {

// Chosen by the element's type: an array of arrays is split at '|' and its parts at ';', so
// 3;5|8;10 becomes {3, 5} and {8, 10}.
template <class T>
constexpr char splitter = ';';
template <class T>
constexpr char splitter<CfgArray<T>> = '|';

// On failure the field keeps the value it had.
template <class Number>
bool Take(std::optional<Number> read, Number& field) {
    if (read) field = *read;
    return read.has_value();
}

bool Read(std::string_view text, int& field, CellMemory&) { return Take(engine::ParseInt(text), field); }
bool Read(std::string_view text, float& field, CellMemory&) { return Take(engine::ParseFloat(text), field); }
bool Read(std::string_view text, std::string_view& field, CellMemory&) {
    field = text;
    return true;
}

template <class T>
bool Read(std::string_view text, CfgArray<T>& field, CellMemory& memory) {
    // One more than the separators: 3;5;8 has two and gives 3 elements. Empty text would count as
    // one element, so ConvertArray deals with empty cells first.
    const size_t size = 1 + size_t(std::ranges::count(text, splitter<T>));
    // The whole array is claimed before its elements are read, so inner arrays land behind it.
    T* const elements = memory.Add<T>(size);
    for (size_t i = 0; i < size; ++i) {
        const std::string_view element = text.substr(0, text.find(splitter<T>));
        // The arena hands out raw storage, so the element has to be constructed before it is
        // assigned.
        if (!Read(element, *std::construct_at(elements + i), memory))
            throw CellError(
                fmt::format("expected a {}number, found \"{}\"", std::is_same_v<T, int> ? "whole " : "", element));
        // No separator follows the last element, hence the limit: 3;5 loses 2 characters, then 1.
        text.remove_prefix(std::min(element.size() + 1, text.size()));
    }
    field = {elements, size};
    return true;
}

template <class T>
bool Convert(std::string_view cell, void* field, CellMemory& memory) {
    // The cast is unchecked; `field` must really point to a T.
    return Read(cell, *static_cast<T*>(field), memory);
}

template <class T>
bool ConvertArray(std::string_view cell, void* field, CellMemory& memory) {
    // An empty cell counts as read and leaves the field as it was.
    return cell.empty() || Convert<CfgArray<T>>(cell, field, memory);
}

}   // namespace

bool ConvertCell(std::string_view cell, ColumnType type, void* field, CellMemory& memory) {
    switch (type) {
        case ColumnType::Int:
            return Convert<int>(cell, field, memory);
        case ColumnType::Float:
            return Convert<float>(cell, field, memory);
        case ColumnType::String:
            return Convert<std::string_view>(cell, field, memory);
        case ColumnType::IntArray:
            return ConvertArray<int>(cell, field, memory);
        case ColumnType::FloatArray:
            return ConvertArray<float>(cell, field, memory);
        case ColumnType::StringArray:
            return ConvertArray<std::string_view>(cell, field, memory);
        case ColumnType::IntArray2:
            return ConvertArray<CfgArray<int>>(cell, field, memory);
        case ColumnType::FloatArray2:
            return ConvertArray<CfgArray<float>>(cell, field, memory);
        case ColumnType::StringArray2:
            return ConvertArray<CfgArray<std::string_view>>(cell, field, memory);
    }
    // A type without a case above counts as unread.
    return false;
}

}   // namespace game
