/*
 * Builds table readers from the packaged content, with a test's own texts laid over it. Those
 * texts are enciphered on each read, so they pass through the same decryption as real ones.
 */
#include "support/TestTables.h"

#include "framework/settings/BuildSettings.h"

#include <map>

namespace {

game::CryptoUtility CryptoOfThisBuild() {
    const auto settings = game::BuildSettings::OfThisBuild();
    // The settings are captured by value because the function for the key outlives this call.
    return {[settings] { return settings.GetForEnvironment("R7_DATA_KEY"); }, settings.Get("R7_TABLE_START")};
}

// They take the road of downloaded tables, which beat the packaged ones.
game::ReadBytes Enciphered(std::map<std::string, std::string> texts) {
    return [texts = std::move(texts)](const std::string& path) -> std::optional<std::string> {
        // "Hero.bytes" is looked up as "Hero". A table that the test didn't give yields nullopt.
        const auto text = texts.find(path.substr(0, path.rfind(".bytes")));
        return text == texts.end() ? std::nullopt : std::optional(CryptoOfThisBuild().Encrypt(text->second));
    };
}

game::ReadBytes Packaged() { return game::FilesBelow(game::BuildSettings::OfThisBuild().ContentFolder()); }

}   // namespace

game::TableReader TablesOfThisBuild() { return {Packaged(), {}, CryptoOfThisBuild()}; }

TestTables::TestTables(std::initializer_list<std::pair<const std::string, std::string>> texts)
    : TableManager(Packaged(), Enciphered(texts), CryptoOfThisBuild()) {}
