#pragma once

#include "framework/table/CryptoUtility.h"
#include "framework/table/Table.h"

#include <filesystem>
#include <unordered_map>
#include <vector>

namespace game {

// Returns the bytes of a file by its path below some folder, or nullopt if there is no such file.
using ReadBytes = std::function<std::optional<std::string>(const std::string& path)>;
ReadBytes FilesBelow(std::filesystem::path folder);

// Loads each table on first use and keeps it as long as the reader lives.
class TableReader {
public:
    // Tables come from "TableEncryption/Hero.bytes" of `packaged`, unless `hotFix` has a sound "Hero.bytes".
    TableReader(ReadBytes packaged, ReadBytes hotFix, CryptoUtility crypto);

    // A table that is missing or broken is logged and tried again next time.
    template <class Row>
    Table<Row> GetTable() {
        const TableRows* rows = GetRows(Row::Layout());
        return rows ? Table<Row>(*rows) : Table<Row>();
    }

    // Makes every table load again on its next use, as there may be newer ones. Existing rows stay valid.
    void Reload();

private:
    const TableRows* GetRows(const TableLayout& layout);
    std::unique_ptr<TableRows> LoadHotFix(const TableLayout& layout);
    std::unique_ptr<TableRows> Load(const TableLayout& layout, const std::string& path);
    std::unique_ptr<TableRows> Parse(const TableLayout& layout, std::string bytes, const std::string& path);

    ReadBytes _packaged;
    ReadBytes _hotFix;
    CryptoUtility _crypto;
    std::unordered_map<const TableLayout*, std::unique_ptr<TableRows>> _tables;
    std::vector<std::unique_ptr<TableRows>> _outdated;
};

}   // namespace game
