#pragma once

#include "engine/core/Result.h"
#include "engine/json/Json.h"

#include <optional>
#include <string>
#include <string_view>

namespace game {

// Small text files that players should not edit: the settings of the build, and records that a feature keeps on the
// device. They are enciphered with R7_SETTINGS_KEY.
class PlayerPrefsHelp {
public:
    static std::string Encrypt(std::string text);
    static std::optional<std::string> Decrypt(std::string_view text);   // nullopt when it was enciphered otherwise

    // Nothing in the game calls these yet.

    // In the game's data folder, or in another one. Returns false when it can't be written; that is logged.
    template <class T>
    static bool SaveLocalStorage(const T& record, const std::string& name, const std::string& folder = "") {
        return Save(engine::ToJson(record), name, folder);
    }
    // Reads from the data folder. Returns an empty record if the file is missing, and also warns if it can't be read.
    template <class T>
    static T GetLocalStorage(const std::string& name) {
        return engine::FromJson<T>(Load(name));
    }

    // A record as XML and back. DeserializeObject returns a JSON null if the text is malformed.
    static std::string SerializeObject(const engine::Json& record);
    static engine::Json DeserializeObject(const std::string& text);

    static engine::Result<> CreateTextFile(const std::string& file, std::string text, bool encipher);
    // Returns nullopt if the file can't be read or deciphered.
    static std::optional<std::string> LoadTextFile(const std::string& file, bool decipher);

private:
    static bool Save(const engine::Json& record, const std::string& name, const std::string& folder);
    static engine::Json Load(const std::string& name);
};

}   // namespace game
