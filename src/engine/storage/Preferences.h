#pragma once

#include "engine/core/Result.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// A few small values stored on the device: a number or a string under a key. They are read once and written by Save.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file);

    // A value of the other kind counts as missing.
    int32_t GetInt(std::string_view key, int32_t otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
    bool Has(std::string_view key) const;

    void Set(std::string_view key, int32_t value);
    void Set(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

    // Waits for the disk, unless nothing has changed.
    Result<> Save();

private:
    using Value = std::variant<int32_t, std::string>;

    void Load();
    void Put(std::string_view key, Value value);

    std::filesystem::path _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _isChanged = false;
};

}   // namespace engine
