/*
 * Turns JSON records into XML and back, and wraps text in a cipher whose bytes are kept as Base64.
 * Saving runs from SerializeObject through Encrypt to a file, and loading takes the same steps in
 * reverse. The key is looked up in the build settings for each call and isn't kept here.
 */
#include "framework/settings/PlayerPrefsHelp.h"

#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/json/Json.h"
#include "engine/storage/Files.h"
#include "framework/settings/BuildSettings.h"

#include <pugixml.hpp>

#include <filesystem>
#include <sstream>
#include <stdexcept>

namespace game {
namespace {

using engine::Json;
using engine::Log;
using engine::LogLevel;

// Throws if the build has no such setting, and Encrypt and Decrypt pass that on.
std::string Key() { return BuildSettings::OfThisBuild().Get("R7_SETTINGS_KEY"); }

// <record><item key="Name">Anne</item><item key="Friends" list="yes"><item>7</item><item>9</item></item></record>
void Write(pugi::xml_node node, const Json& value) {
    if (value.is_array()) {
        // The mark tells a list from an object, and keeps a list without items from being read
        // back as plain text.
        node.append_attribute("list") = "yes";
        for (const Json& item : value) Write(node.append_child("item"), item);
    } else if (value.is_object()) {
        for (const auto& [key, item] : value.items()) {
            pugi::xml_node child = node.append_child("item");
            child.append_attribute("key") = key.c_str();
            Write(child, item);
        }
    } else if (value.is_string()) {
        node.text() = value.get<std::string>().c_str();
    } else if (!value.is_null()) {
        // Numbers and booleans become their JSON text, such as 7 or true. The XML keeps no type,
        // so Read returns them as strings.
        node.text() = value.dump().c_str();
    }
}

// Rebuilds what Write made, except that each leaf is a string: the record above comes back as
// {"Name": "Anne", "Friends": ["7", "9"]}.
Json Read(pugi::xml_node node) {
    const bool isList = node.attribute("list");
    // Without the list mark and without items the node is a leaf.
    if (!isList && !node.child("item")) return node.text().get();
    Json value = isList ? Json::array() : Json::object();
    for (const pugi::xml_node child : node.children("item")) {
        if (isList)
            value.push_back(Read(child));
        else
            value[child.attribute("key").value()] = Read(child);
    }
    return value;
}

}   // namespace

std::string PlayerPrefsHelp::Encrypt(std::string text) {
    return engine::ToBase64(engine::EncryptEcb(std::move(text), Key()).value());
}

std::optional<std::string> PlayerPrefsHelp::Decrypt(std::string_view text) {
    std::optional<std::string> bytes = engine::FromBase64(text);
    // The key is only asked for once the text has proved to be Base64.
    return bytes ? engine::DecryptEcb(*std::move(bytes), Key()) : std::nullopt;
}

bool PlayerPrefsHelp::Save(const engine::Json& record, const std::string& name, const std::string& folder) {
    const std::filesystem::path path = (folder.empty() ? engine::Device::DataFolder().string() : folder) + "/" + name;
    // Records are enciphered here without exception, which Load relies on when it deciphers them.
    const engine::Result<> saved = CreateTextFile(path, SerializeObject(record), true);
    if (saved)
        Log(LogLevel::Log, "SaveLocalStorage:", path.string());
    else
        Log(LogLevel::Error, "无法存储本地: ", saved.Error());
    return bool(saved);
}

engine::Json PlayerPrefsHelp::Load(const std::string& name) {
    const std::filesystem::path path = engine::Device::DataFolder() / name;
    // Checked before reading, so that a record that was never saved gives null without a warning.
    if (!std::filesystem::exists(path)) return nullptr;
    Json record = DeserializeObject(LoadTextFile(path, true).value_or(""));
    if (record.is_null()) Log(LogLevel::Warning, "没有本地数据");
    return record;
}

std::string PlayerPrefsHelp::SerializeObject(const Json& record) {
    pugi::xml_document xml;
    Write(xml.append_child("record"), record);
    std::ostringstream text;
    xml.save(text, "");
    return text.str();
}

Json PlayerPrefsHelp::DeserializeObject(const std::string& text) {
    pugi::xml_document xml;
    // For a missing child pugixml returns an empty node, so well-formed XML without a record
    // element gives an empty string, not null.
    return xml.load_string(text.c_str()) ? Read(xml.child("record")) : Json();
}

engine::Result<> PlayerPrefsHelp::CreateTextFile(const std::string& file, std::string text, bool encipher) {
    return engine::WriteFile(file, encipher ? Encrypt(std::move(text)) : text);
}

// A file doesn't tell whether it was enciphered, so `decipher` has to match the `encipher` that it
// was written with.
std::optional<std::string> PlayerPrefsHelp::LoadTextFile(const std::string& file, bool decipher) {
    const engine::Result<std::string> text = engine::ReadFile(file);
    if (!text) return std::nullopt;
    return decipher ? Decrypt(*text) : *text;
}

}   // namespace game
