#pragma once

#include "engine/core/Result.h"
#include "engine/storage/Changes.h"

#include <lmdb.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The file behind a Database. One thread may write while another one reads.
//
// All tables share one tree. The key of a row is the table's name, a zero byte and the big-endian number with its
// highest bit flipped, so that bytes sort as numbers do. The key without a number represents the table itself.
class TableFile {
public:
    // 1 GiB of rows, and the pages that a large transaction writes again. The file grows only as far as it is used.
    static constexpr size_t MostBytes = size_t(2) << 30;
    static constexpr size_t LongestName = 500;

    static Result<std::unique_ptr<TableFile>> Open(const std::filesystem::path& folder);
    // Whether a database was ever opened in the folder.
    static bool Exists(const std::filesystem::path& folder);
    // Renames a damaged file to "damaged-1.mdb" or the next free number, so that Open starts an empty one. Returns
    // whether it did. Opening a damaged file may crash. The file must not be written meanwhile. If every table was
    // created before it got rows, a row without its table counts as damage too.
    enum class Tables { Made, NotMade };
    static Result<bool> MoveAsideIfDamaged(const std::filesystem::path& folder, Tables tables);

    // Writes the changes in order and atomically. After success they survive a kill and a power cut.
    Result<> Write(const std::vector<const Changes*>& list);

    Result<std::optional<std::string>> Get(std::string_view table, int32_t key) const;
    Result<std::vector<int32_t>> Keys(std::string_view table) const;
    Result<bool> HasTable(std::string_view table) const;

private:
    using Environment = std::unique_ptr<MDB_env, decltype(&mdb_env_close)>;

    Result<std::optional<std::string>> Find(std::string_view key) const;

    explicit TableFile(Environment environment) : _environment(std::move(environment)) {}

    Environment _environment;
    MDB_dbi _tree = 0;
};

}   // namespace engine
