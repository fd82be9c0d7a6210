/*
 * Holds settings in a map that is filled once from a JSON file and written back as a whole. The
 * setters and Remove change only memory and raise _isChanged; Save writes when that flag is up and
 * lowers it after success, so a failed Save can be tried again. A file that can't be read or
 * parsed gives a warning and an empty map.
 */
#include "engine/storage/Preferences.h"

#include "engine/core/Log.h"
#include "engine/storage/Files.h"

#include <nlohmann/json.hpp>

#include <limits>

namespace engine {
namespace {

using Json = nlohmann::json;

// Keeps Load from cutting numbers: 2147483648 is one too large for int32_t and is left out.
bool FitsInt(const Json& value) {
    return value.is_number_integer() && value >= std::numeric_limits<int32_t>::min() &&
           value <= std::numeric_limits<int32_t>::max();
}

}   // namespace

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) { Load(); }

int32_t Preferences::GetInt(std::string_view key, int32_t otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<int32_t>(&found->second);
    return value ? *value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return value ? *value : std::string(otherwise);
}

bool Preferences::Has(std::string_view key) const { return _values.contains(key); }

void Preferences::Set(std::string_view key, int32_t value) { Put(key, value); }
void Preferences::Set(std::string_view key, std::string_view value) { Put(key, std::string(value)); }

void Preferences::Remove(std::string_view key) {
    const auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _isChanged = true;
}

Result<> Preferences::Save() {
    if (!_isChanged) return {};
    Json all = Json::object();
    for (const auto& [key, value] : _values)
        std::visit([&all, &key = key](const auto& plain) { all[key] = plain; }, value);
    // With replace, invalid UTF-8 becomes a replacement character; by default dump would throw.
    const Result<> written = WriteFile(_file, all.dump(2, ' ', false, Json::error_handler_t::replace));
    if (written) _isChanged = false;
    return written;
}

void Preferences::Load() {
    std::error_code ignored;
    if (!std::filesystem::exists(_file, ignored)) return;
    const Result<std::string> text = ReadFile(_file);
    if (!text) return Log(LogLevel::Warning, "preferences are not read: ", text.Error());

    // With exceptions off, a syntax error gives a discarded value, which is_object rejects just as
    // it does an array.
    const Json all = Json::parse(*text, nullptr, false);
    if (!all.is_object()) return Log(LogLevel::Warning, "preferences are not read: the file is damaged");
    for (const auto& [key, value] : all.items()) {
        // Values of other kinds are skipped, so the next Save that writes drops them from the
        // file.
        if (value.is_string()) _values[key] = value.get<std::string>();
        if (FitsInt(value)) _values[key] = value.get<int32_t>();
    }
}

void Preferences::Put(std::string_view key, Value value) {
    const auto found = _values.find(key);
    // An equal value leaves the flag alone and spares a disk write. The number 1 and the text "1"
    // differ, as the variant compares its kind too.
    if (found != _values.end() && found->second == value) return;
    _values.insert_or_assign(std::string(key), std::move(value));
    _isChanged = true;
}

}   // namespace engine
