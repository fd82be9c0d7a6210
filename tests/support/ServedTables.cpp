/*
 * Packs replacement tables into a zip below the device's folder and announces it in the server's
 * start config. Each text is enciphered with this build's own key and table start.
 */
#include "support/ServedTables.h"

#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "framework/settings/BuildSettings.h"
#include "framework/table/TableManager.h"
#include "server/StartConfig.h"
#include "support/GameDriver.h"
#include "support/ZipFile.h"

using namespace game;

void ServeTables(GameDriver& game, const std::filesystem::path& device,
                 const std::map<std::string, std::string>& tables) {
    std::vector<ZipEntry> files;
    for (const auto& [name, text] : tables) files.push_back({name + ".bytes", Enciphered(text)});
    // The address in the config ends in the same content/pack.zip.
    const auto pack = device / "shared/server/content/pack.zip";
    std::filesystem::create_directories(pack.parent_path());
    WriteZip(pack, files);
    server::StartConfig config;
    // The digest is taken from the finished file, so the pack has to be written first.
    config.hot_fix = {*engine::Md5OfFile(pack), game.Server().Address() + "/content/pack.zip", 5};
    game.Server().Run([&](server::Store::Texts& texts) { SetStartConfig(texts, config); });
}

std::string Enciphered(std::string table) {
    const BuildSettings build = BuildSettings::OfThisBuild();
    const auto dataKey = [&] { return build.GetForEnvironment("R7_DATA_KEY"); };
    return CryptoUtility(dataKey, build.Get("R7_TABLE_START")).Encrypt(std::move(table));
}

// The path is relative, so the test must run in the folder that holds content, and the table must
// exist.
std::string TableText(const std::string& name) { return *engine::ReadFile("content/tables/" + name + ".csv"); }
