#pragma once

#include "framework/table/TableReader.h"

namespace game {

// The config tables of the running game:
//
//     const HeroCfg* hero = TableManager::Ins().GetTableData<HeroCfg>(501001);
//     for (const HeroCfg& each : TableManager::Ins().GetTable<HeroCfg>()) ...
class TableManager {
public:
    // For the arguments see TableReader. Throws if there is nothing to read packaged tables with.
    TableManager(ReadBytes packaged, ReadBytes hotFix, CryptoUtility crypto);
    ~TableManager();
    TableManager(const TableManager&) = delete;
    TableManager& operator=(const TableManager&) = delete;

    // The one that lives now.
    static TableManager& Ins();

    template <class Row>
    Table<Row> GetTable() {
        return _reader.GetTable<Row>();
    }

    // Returns null if the table has no such key. A missing or empty table is logged.
    template <class Row>
    const Row* GetTableData(const typename Row::KeyType& key) {
        const Table<Row> table = GetTable<Row>();
        if (table.empty()) LogNotLoaded(Row::Layout().ClassName);
        return table.Find(key);
    }

    // Call it after a pack of newer tables has been downloaded.
    void Reload() { _reader.Reload(); }

private:
    static void LogNotLoaded(std::string_view className);

    TableReader _reader;
};

}   // namespace game
