#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace engine {

// A transaction's changes to one table.
struct TableChange {
    bool isMade = false;                                  // the table exists afterwards, even without a row
    bool isCleared = false;                               // rows from before the transaction are gone
    std::map<int32_t, std::optional<std::string>> rows;   // those that changed; nullopt: removed
};

using Changes = std::map<std::string, TableChange, std::less<>>;

}   // namespace engine
