#include "framework/table/Table.h"

#include "engine/core/Log.h"
#include "framework/table/CellParser.h"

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

bool FillField(std::string_view cell, const Column& column, std::byte* row, std::pmr::memory_resource& arrays) {
    try {
        return ConvertCell(cell, column.Type, row + column.Offset, arrays);
    } catch (const CellError& error) {
        throw CellError(fmt::format("{}: {}", column.Name, error.what()));
    }
}

size_t HashOf(int key) { return (uint32_t(key) * uint64_t(0x9E3779B97F4A7C15)) >> 32; }
size_t HashOf(std::string_view key) { return std::hash<std::string_view>()(key); }

}   // namespace

TableRows::TableRows(const TableLayout& layout, std::string text, std::string_view path)
    : _layout(layout), _text(std::move(text)), _lines(_text, '^', '\n') {
    try {
        ReadHeader();
        _lines.NextRow();   // types, for authors and the build
        ReadRows();
    } catch (const CellError& error) {
        throw TableError(fmt::format("{}:{}: {}", path, _lines.Line(), error.what()));
    }
}

const void* TableRows::Find(int key) const { return FindRow(key); }
const void* TableRows::Find(std::string_view key) const { return FindRow(key); }

void TableRows::ReadHeader() {
    if (!_lines.NextRow()) return;
    for (const std::string_view name : _lines.Cells()) _columns.push_back(FindIgnoringCase(_layout, name));
    _key = _columns[0];
    if (_key && _key->Type != _layout.Columns[0].Type)
        throw CellError(fmt::format("expected the key {} in the first column", _layout.Columns[0].Name));
}

void TableRows::ReadRows() {
    const size_t mostRows = 1 + size_t(std::ranges::count(_text, '\n'));
    _rows.reset(static_cast<std::byte*>(std::calloc(mostRows, _layout.RowSize)));
    if (!_rows) throw std::bad_alloc();
    _placeMask = std::bit_ceil(mostRows * 2) - 1;
    _places = std::make_unique<uint32_t[]>(_placeMask + 1);

    while (_lines.NextRow()) {
        if (_lines.HasOpenQuote()) throw CellError("expected a closing double quote");
        if (ReadRow(_lines.Cells())) {
            AddRow();
        } else {
            std::memset(RowAt(_size), 0, _layout.RowSize);
            engine::Log(engine::LogLevel::Warning, "Deserialize error:", _layout.ClassName, " ID:");
        }
    }
}

// Fills the free row behind the last one. False if it has no key.
bool TableRows::ReadRow(const std::vector<std::string_view>& cells) {
    std::byte* const row = RowAt(_size);
    const bool hasKey = _key && FillField(cells[0], *_key, row, _arrays);
    for (size_t i = 1; i < std::min(cells.size(), _columns.size()); ++i)
        if (_columns[i]) FillField(cells[i], *_columns[i], row, _arrays);
    return hasKey;
}

// Takes over the row that ReadRow filled.
void TableRows::AddRow() {
    if (_key->Type == ColumnType::Int)
        AddRow<int>();
    else
        AddRow<std::string_view>();
}

template <class Key>
void TableRows::AddRow() {
    std::byte* const row = RowAt(_size);
    uint32_t& place = PlaceOf(*reinterpret_cast<const Key*>(row + _key->Offset));
    if (place == 0) {
        place = uint32_t(++_size);
        return;
    }
    std::memcpy(RowAt(place - 1), row, _layout.RowSize);
    std::memset(row, 0, _layout.RowSize);
}

template <class Key>
uint32_t& TableRows::PlaceOf(const Key& key) const {
    for (size_t i = HashOf(key);; ++i) {
        uint32_t& place = _places[i & _placeMask];
        if (place == 0 || *reinterpret_cast<const Key*>(RowAt(place - 1) + _key->Offset) == key) return place;
    }
}

template <class Key>
const void* TableRows::FindRow(const Key& key) const {
    if (_size == 0) return nullptr;
    const uint32_t place = PlaceOf(key);
    return place == 0 ? nullptr : RowAt(place - 1);
}

}   // namespace game
