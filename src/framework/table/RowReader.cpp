#include "framework/table/RowReader.h"

#include "engine/text/Csv.h"
#include "framework/table/CellParser.h"

#include <fmt/format.h>

#include <bit>
#include <cstring>

namespace game {
namespace {

// Most cells are numbers of a few digits. A loop over the digits would guess wrong at the end of nearly every cell, so
// eight characters are worked on at once, as the bytes of one word; the first one is the lowest.
static_assert(std::endian::native == std::endian::little);
constexpr size_t wordSize = sizeof(uint64_t);

constexpr uint64_t EachByte(uint8_t value) { return uint64_t(0x0101010101010101) * value; }
constexpr uint64_t highBits = EachByte(0x80);

uint64_t WordAt(const char* text) {
    uint64_t word;
    std::memcpy(&word, text, wordSize);
    return word;
}

// Digits as values of 0 to 9, anything else as more.
uint64_t DigitsAt(const char* text) { return WordAt(text) ^ EachByte('0'); }

// Marks the bytes that are no digits. Above a mark there may be wrong ones.
uint64_t MarkOthers(uint64_t digits) { return (digits | (digits + EachByte(0x7F - 9))) & highBits; }

// Marks the bytes that equal `c`. Above a mark there may be wrong ones.
uint64_t Mark(uint64_t word, char c) {
    const uint64_t zeroWhereEqual = word ^ EachByte(uint8_t(c));
    return (zeroWhereEqual - EachByte(1)) & ~zeroWhereEqual & highBits;
}

// How many bytes come before the first mark, 8 if there is none.
size_t LengthBefore(uint64_t marks) { return size_t(std::countr_zero(marks)) / 8; }

// The number that the first `length` digits spell, at most 7.
int NumberOf(uint64_t digits, size_t length) {
    digits = digits << 8 << (56 - 8 * length);   // as if zeros came before them
    digits = digits * 10 + (digits >> 8);        // pairs of digits, in every other byte
    constexpr uint64_t pairs = 0x000000FF000000FF;
    digits =
        (digits & pairs) * (100 + (uint64_t(1000000) << 32)) + ((digits >> 16) & pairs) * (1 + (uint64_t(10000) << 32));
    return int(digits >> 32);
}

bool IsSeparator(char c) { return c == '^' || c == '\n'; }

}   // namespace

bool RowReader::Read(std::string_view& rest, std::byte* row) const {
    bool hasKey = true;
    if (const char* const next = ReadPlain(rest.data(), row, hasKey)) {
        rest.remove_prefix(size_t(next - rest.data()));
        return hasKey;
    }
    return ReadAny(rest, row);
}

// Returns the start of the next row, or null if this row has quotes, too many cells or no end; use ReadAny then.
const char* RowReader::ReadPlain(const char* next, std::byte* row, bool& hasKey) const {
    for (const Column* const column : _columns) {
        if (size_t(_end - next) < wordSize || *next == '"' || *next == ' ') return nullptr;
        const char* separator = column ? ReadPlain(next, *column, row) : FindSeparator(next);
        if (!separator) {
            separator = FindSeparator(next);
            if (separator == _end) return nullptr;
            const bool isRead = Convert({next, size_t(separator - next)}, *column, row);
            if (column == _columns[0]) hasKey = isRead;
        }
        if (separator == _end) return nullptr;
        next = separator + 1;
        if (*separator == '\n') return next;
    }
    return nullptr;
}

// Returns the end of the cell, or null if ConvertCell has to read it.
inline const char* RowReader::ReadPlain(const char* cell, const Column& column, std::byte* row) const {
    void* const field = row + column.Offset;
    switch (column.Type) {
        case ColumnType::Int:
            return ReadNumber(cell, *static_cast<int*>(field));
        case ColumnType::Float:
            return ReadNumber(cell, *static_cast<float*>(field));
        case ColumnType::IntArray:
            return ReadNumbers(cell, *static_cast<CfgArray<int>*>(field));
        case ColumnType::String: {
            const char* const end = FindSeparator(cell);
            *static_cast<std::string_view*>(field) = {cell, size_t(end - cell)};
            return end;
        }
        default:
            return nullptr;
    }
}

inline const char* RowReader::ReadNumber(const char* cell, int& field) const {
    const uint64_t digits = DigitsAt(cell);
    const size_t length = LengthBefore(MarkOthers(digits));
    if (length - 1 >= wordSize - 1 || !IsSeparator(cell[length])) return nullptr;
    field = NumberOf(digits, length);
    return cell + length;
}

// Up to 7 digits and their power of ten are exact floats, so one division gives the nearest float.
inline const char* RowReader::ReadNumber(const char* cell, float& field) const {
    static constexpr float powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6};
    const uint64_t digits = DigitsAt(cell);
    const uint64_t others = MarkOthers(digits);
    const size_t point = LengthBefore(others);
    if (point - 1 >= wordSize - 1) return nullptr;
    if (IsSeparator(cell[point])) {
        field = float(NumberOf(digits, point));
        return cell + point;
    }
    const size_t length = LengthBefore(others & (others - 1));
    if (length == wordSize || cell[point] != '.' || !IsSeparator(cell[length])) return nullptr;
    const uint64_t whole = (uint64_t(1) << 8 * point) - 1;
    field = float(NumberOf((digits & whole) | (digits >> 8 & ~whole), length - 1)) / powers[length - 1 - point];
    return cell + length;
}

inline const char* RowReader::ReadNumbers(const char* cell, CfgArray<int>& field) const {
    constexpr size_t most = 32;
    if (IsSeparator(*cell)) return cell;
    int* const numbers = _memory.Open<int>(most);
    for (size_t i = 0; i < most && size_t(_end - cell) >= wordSize; ++i) {
        const uint64_t digits = DigitsAt(cell);
        const size_t length = LengthBefore(MarkOthers(digits));
        if (length - 1 >= wordSize - 1) return nullptr;
        numbers[i] = NumberOf(digits, length);
        cell += length + 1;
        if (cell[-1] == ';') continue;
        if (!IsSeparator(cell[-1])) return nullptr;
        _memory.Close(numbers + i + 1);
        field = {numbers, i + 1};
        return cell - 1;
    }
    return nullptr;
}

// Returns the end of the text if there is no further separator.
inline const char* RowReader::FindSeparator(const char* next) const {
    for (; size_t(_end - next) >= wordSize; next += wordSize) {
        const uint64_t word = WordAt(next);
        if (const uint64_t marks = Mark(word, '^') | Mark(word, '\n')) return next + LengthBefore(marks);
    }
    while (next != _end && !IsSeparator(*next)) ++next;
    return next;
}

bool RowReader::Convert(std::string_view cell, const Column& column, std::byte* row) const {
    try {
        return ConvertCell(cell, column.Type, row + column.Offset, _memory);
    } catch (const CellError& error) {
        throw CellError(fmt::format("{}: {}", column.Name, error.what()));
    }
}

bool RowReader::ReadAny(std::string_view& rest, std::byte* row) const {
    engine::Csv csv(rest, '^', '\n');
    csv.NextRow();
    if (csv.HasOpenQuote()) throw CellError("expected a closing double quote");
    bool hasKey = false;
    for (size_t i = 0; i < std::min(csv.Cells().size(), _columns.size()); ++i) {
        const Column* const column = _columns[i];
        if (!column) continue;
        std::string_view cell = csv.Cells()[i];
        const bool isInText = cell.data() >= _text.data() && cell.data() <= _end;
        if (!isInText) cell = _memory.Add(cell);
        const bool isRead = Convert(cell, *column, row);
        if (i == 0) hasKey = isRead;
    }
    rest = csv.Rest();
    return hasKey;
}

}   // namespace game
