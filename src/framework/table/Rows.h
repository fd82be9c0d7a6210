#pragma once

#include "framework/table/TableManager.h"

#include <string_view>

// Short look-ups in the config tables. Include the row's header too, such as "tables/HeroCfg.h".
namespace game {

namespace detail {
[[noreturn]] void ThrowMissingRow(std::string_view className, int key);
[[noreturn]] void ThrowMissingRow(std::string_view className, std::string_view key);
}   // namespace detail

// Returns null if the table has no such key.
template <class Row>
const Row* FindRow(const typename Row::KeyType& key) {
    return TableManager::Ins().GetTableData<Row>(key);
}

// For a row that must exist. Throws std::out_of_range with the table and the key if it doesn't.
template <class Row>
const Row& GetRow(const typename Row::KeyType& key) {
    const Row* row = FindRow<Row>(key);
    if (!row) detail::ThrowMissingRow(Row::Layout().ClassName, key);
    return *row;
}

// All rows, in the order of the file.
template <class Row>
Table<Row> AllRows() {
    return TableManager::Ins().GetTable<Row>();
}

}   // namespace game
