#include "framework/table/TableReader.h"

#include "engine/core/Log.h"
#include "engine/storage/Files.h"

namespace game {

using engine::Log;
using engine::LogLevel;

ReadBytes FilesBelow(std::filesystem::path folder) {
    return [folder = std::move(folder)](const std::string& path) -> std::optional<std::string> {
        engine::Result<std::string> bytes = engine::ReadFile(folder / path);
        return bytes ? std::optional(std::move(*bytes)) : std::nullopt;
    };
}

TableReader::TableReader(ReadBytes packaged, ReadBytes hotFix, CryptoUtility crypto)
    : _packaged(std::move(packaged)), _hotFix(std::move(hotFix)), _crypto(std::move(crypto)) {}

void TableReader::Reload() {
    for (auto& [layout, rows] : _tables) _outdated.push_back(std::move(rows));
    _tables.clear();
}

const TableRows* TableReader::GetRows(const TableLayout& layout) {
    const auto known = _tables.find(&layout);
    if (known != _tables.end()) return known->second.get();

    std::unique_ptr<TableRows> rows = LoadHotFix(layout);
    if (!rows) rows = Load(layout, fmt::format("TableEncryption/{}", layout.TableName));
    if (!rows) return nullptr;
    return (_tables[&layout] = std::move(rows)).get();
}

// If the hot-fix file is missing or broken, the packaged one is used.
std::unique_ptr<TableRows> TableReader::LoadHotFix(const TableLayout& layout) {
    if (!_hotFix) return nullptr;
    try {
        const std::string path = fmt::format("{}.bytes", layout.TableName);
        std::optional<std::string> bytes = _hotFix(path);
        return bytes && !bytes->empty() ? Parse(layout, std::move(*bytes), path) : nullptr;
    } catch (const std::exception&) {
        return nullptr;
    }
}

std::unique_ptr<TableRows> TableReader::Load(const TableLayout& layout, const std::string& path) {
    try {
        std::optional<std::string> bytes = _packaged(path + ".bytes");
        if (bytes) return Parse(layout, std::move(*bytes), path + ".bytes");
    } catch (const TableError& error) {
        Log(LogLevel::Warning, error.what());
    }
    Log(LogLevel::Log, "File not found! ", path);
    Log(LogLevel::Error, "Load table failed: ", layout.TableName);
    return nullptr;
}

std::unique_ptr<TableRows> TableReader::Parse(const TableLayout& layout, std::string bytes, const std::string& path) {
    std::optional<std::string> text = _crypto.Decrypt(std::move(bytes));
    if (!text) throw TableError(path + ": expected a table that was enciphered with this build's data key");
    return std::make_unique<TableRows>(layout, std::move(*text), path);
}

}   // namespace game
