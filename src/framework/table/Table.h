#pragma once

#include "framework/table/CellMemory.h"
#include "framework/table/CfgArray.h"
#include "framework/table/TableLayout.h"

#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A format error in a table, with its position and what was expected.
struct TableError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Owns the rows of one table, whatever their type, with the text that they view. Callers see it as a `Table<Row>`.
class TableRows {
public:
    // Cells are split by "^", see Csv and ConvertCell. Line 1 names the fields, letter case ignored;
    // a column that names no field is skipped. Line 2 is not read. Cells that a row lacks leave their fields at 0 or
    // empty. A row without a key is skipped with a warning; a later row with the same key replaces the earlier one in
    // its place. Throws TableError; `path` is for messages only.
    TableRows(const TableLayout& layout, std::string text, std::string_view path);
    TableRows(const TableRows&) = delete;
    TableRows& operator=(const TableRows&) = delete;

    size_t Size() const { return _size; }
    const void* Data() const { return _rows.get(); }

    const void* Find(int key) const;
    const void* Find(std::string_view key) const;

private:
    struct Free {
        void operator()(std::byte* rows) const { std::free(rows); }
    };

    std::vector<const Column*> ReadHeader(std::string_view& rest);
    void ReadRows(const std::vector<const Column*>& columns, std::string_view& rest);
    void Grow(size_t readSize, size_t restSize);
    template <class Key>
    void IndexRows();
    template <class Key>
    const Key& KeyOf(const std::byte* row) const;
    template <class Key>
    uint32_t& PlaceOf(const Key& key) const;
    template <class Key>
    const void* FindRow(const Key& key) const;

    std::byte* RowAt(size_t position) const { return _rows.get() + position * _layout.RowSize; }

    const TableLayout& _layout;
    std::string _text;
    CellMemory _memory;
    std::unique_ptr<std::byte[], Free> _rows;
    size_t _size = 0;
    size_t _capacity = 0;
    const Column* _key = nullptr;

    // A hash table with open addressing: position of the row + 1, 0 = free. Its size is a power of two.
    std::unique_ptr<uint32_t[]> _places;
    size_t _placeMask = 0;
    int _hashShift = 0;
};

// A config table: its rows in file order, found by key. Rows are shared and never change. A table that could not be
// loaded tests false and has no rows. A position that it lacks throws.
template <class Row>
class Table {
public:
    Table() = default;
    explicit Table(const TableRows& rows) : _rows(&rows) {}

    explicit operator bool() const { return _rows != nullptr; }

    size_t size() const { return _rows ? _rows->Size() : 0; }
    bool empty() const { return size() == 0; }
    const Row* begin() const { return _rows ? static_cast<const Row*>(_rows->Data()) : nullptr; }
    const Row* end() const { return begin() + size(); }
    const Row& operator[](size_t position) const {
        if (position >= size()) detail::ThrowMissingElement(size(), position);
        return begin()[position];
    }

    // Returns null if the table has no such key.
    const Row* Find(const typename Row::KeyType& key) const {
        return _rows ? static_cast<const Row*>(_rows->Find(key)) : nullptr;
    }

private:
    const TableRows* _rows = nullptr;
};

}   // namespace game
