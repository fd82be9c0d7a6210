#include "framework/table/Table.h"

#include "engine/core/Log.h"
#include "engine/text/Csv.h"
#include "framework/table/CellParser.h"
#include "framework/table/RowReader.h"

#include <bit>

namespace game {
namespace {

bool IsSameName(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

const Column* FindIgnoringCase(const TableLayout& layout, std::string_view name) {
    const auto isNamed = [&](const Column& column) { return IsSameName(column.Name, name); };
    const auto found = std::ranges::find_if(layout.Columns, isNamed);
    return found == layout.Columns.end() ? nullptr : &*found;
}

// The second line is for authors and for the build.
void SkipTypes(std::string_view& rest) {
    engine::Csv types(rest, '^', '\n');
    types.NextRow();
    rest = types.Rest();
}

// Spreads neighbouring keys evenly over the upper bits.
uint64_t HashOf(int key) { return uint32_t(key) * uint64_t(0x9E3779B97F4A7C15); }
uint64_t HashOf(std::string_view key) { return std::hash<std::string_view>()(key); }

}   // namespace

TableRows::TableRows(const TableLayout& layout, std::string text, std::string_view path)
    : _layout(layout), _text(std::move(text)) {
    std::string_view rest = _text;
    try {
        const std::vector<const Column*> columns = ReadHeader(rest);
        SkipTypes(rest);
        if (!rest.empty()) ReadRows(columns, rest);
    } catch (const CellError& error) {
        const auto line = 1 + std::count(std::as_const(_text).data(), rest.data(), '\n');
        throw TableError(fmt::format("{}:{}: {}", path, line, error.what()));
    }
}

const void* TableRows::Find(int key) const { return FindRow(key); }
const void* TableRows::Find(std::string_view key) const { return FindRow(key); }

// Returns the field for each cell of a line, or null.
std::vector<const Column*> TableRows::ReadHeader(std::string_view& rest) {
    std::vector<const Column*> columns;
    engine::Csv header(rest, '^', '\n');
    if (!header.NextRow()) return columns;
    for (const std::string_view name : header.Cells()) columns.push_back(FindIgnoringCase(_layout, name));
    _key = columns[0];
    if (_key && _key->Type != _layout.Columns[0].Type)
        throw CellError(fmt::format("expected the key {} in the first column", _layout.Columns[0].Name));
    rest = header.Rest();
    return columns;
}

void TableRows::ReadRows(const std::vector<const Column*>& columns, std::string_view& rest) {
    const RowReader reader(_text, columns, _memory);
    const char* const begin = rest.data();
    while (!rest.empty()) {
        if (_size == _capacity) Grow(size_t(rest.data() - begin), rest.size());
        std::memset(RowAt(_size), 0, _layout.RowSize);
        if (reader.Read(rest, RowAt(_size)) && _key)
            ++_size;
        else
            engine::Log(engine::LogLevel::Warning, "Deserialize error:", _layout.ClassName, " ID:");
    }
    if (_size == 0) return;
    if (_key->Type == ColumnType::Int)
        IndexRows<int>();
    else
        IndexRows<std::string_view>();
}

// Makes room for as many further rows as the rest of the text seems to hold, judged by those that were read.
void TableRows::Grow(size_t readSize, size_t restSize) {
    const double expected = readSize == 0 ? 0 : double(_size) * double(restSize) / double(readSize);
    _capacity += size_t(expected * 1.1) + _size / 8 + 16;
    auto* const rows = static_cast<std::byte*>(std::realloc(_rows.get(), _capacity * _layout.RowSize));
    if (!rows) throw std::bad_alloc();
    static_cast<void>(_rows.release());
    _rows.reset(rows);
}

// Builds the index. A later row with the same key replaces the earlier one.
template <class Key>
void TableRows::IndexRows() {
    const size_t placeCount = std::bit_ceil(_size * 2);
    _places = std::make_unique<uint32_t[]>(placeCount);
    _placeMask = placeCount - 1;
    _hashShift = std::countl_zero(_placeMask);
    const size_t rowCount = std::exchange(_size, 0);
    for (size_t i = 0; i < rowCount; ++i) {
        uint32_t& place = PlaceOf(KeyOf<Key>(RowAt(i)));
        if (place == 0) place = uint32_t(++_size);
        if (place != i + 1) std::memcpy(RowAt(place - 1), RowAt(i), _layout.RowSize);
    }
}

template <class Key>
const Key& TableRows::KeyOf(const std::byte* row) const {
    return *reinterpret_cast<const Key*>(row + _key->Offset);
}

template <class Key>
uint32_t& TableRows::PlaceOf(const Key& key) const {
    for (size_t i = HashOf(key) >> _hashShift;; ++i) {
        uint32_t& place = _places[i & _placeMask];
        if (place == 0 || KeyOf<Key>(RowAt(place - 1)) == key) return place;
    }
}

template <class Key>
const void* TableRows::FindRow(const Key& key) const {
    if (_size == 0) return nullptr;
    const uint32_t place = PlaceOf(key);
    return place == 0 ? nullptr : RowAt(place - 1);
}

}   // namespace game
