#include "framework/table/CellParser.h"

#include "engine/text/Parse.h"

#include <fmt/format.h>

namespace game {
namespace {

template <class Number>
bool Take(std::optional<Number> read, Number& number) {
    if (read) number = *read;
    return read.has_value();
}

// Nearly all cells are plain digits.
bool Read(std::string_view text, int& number) {
    if (text.empty() || text.size() > 9) return Take(engine::ParseInt(text), number);
    int read = 0;
    for (const char c : text) {
        const unsigned digit = static_cast<unsigned char>(c) - unsigned('0');
        if (digit > 9) return Take(engine::ParseInt(text), number);
        read = read * 10 + int(digit);
    }
    number = read;
    return true;
}

bool Read(std::string_view text, float& number) { return Take(engine::ParseFloat(text), number); }

bool Read(std::string_view text, std::string_view& field) {
    field = text;
    return true;
}

constexpr const char* ExpectedName(int) { return "a whole number"; }
constexpr const char* ExpectedName(float) { return "a number"; }
constexpr const char* ExpectedName(std::string_view) { return "a text"; }

template <class T>
constexpr char splitter = ';';
template <class T>
constexpr char splitter<CfgArray<T>> = '|';

template <class T>
void ReadElement(std::string_view text, CfgArray<T>& element, std::pmr::memory_resource& memory);

template <class T>
void ReadElement(std::string_view text, T& element, std::pmr::memory_resource&) {
    if (!Read(text, element)) throw CellError(fmt::format("expected {}, found \"{}\"", ExpectedName(T{}), text));
}

template <class T>
CfgArray<T> ReadArray(std::string_view text, std::pmr::memory_resource& memory) {
    const size_t size = 1 + size_t(std::ranges::count(text, splitter<T>));
    T* const elements = static_cast<T*>(memory.allocate(size * sizeof(T), alignof(T)));
    for (size_t i = 0; i < size; ++i) {
        const size_t length = std::min(text.find(splitter<T>), text.size());
        ReadElement(text.substr(0, length), *std::construct_at(elements + i), memory);
        text.remove_prefix(std::min(length + 1, text.size()));
    }
    return {elements, size};
}

template <class T>
void ReadElement(std::string_view text, CfgArray<T>& element, std::pmr::memory_resource& memory) {
    element = ReadArray<T>(text, memory);
}

template <class T>
bool Convert(std::string_view cell, void* field, std::pmr::memory_resource&) {
    return Read(cell, *static_cast<T*>(field));
}

template <class T>
bool ConvertArray(std::string_view cell, void* field, std::pmr::memory_resource& memory) {
    if (!cell.empty()) *static_cast<CfgArray<T>*>(field) = ReadArray<T>(cell, memory);
    return true;
}

}   // namespace

bool ConvertCell(std::string_view cell, ColumnType type, void* field, std::pmr::memory_resource& memory) {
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
    return false;
}

}   // namespace game
