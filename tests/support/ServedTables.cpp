#include "support/ServedTables.h"

#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "framework/settings/BuildSettings.h"
#include "framework/table/TableManager.h"
#include "net/ServiceConstant.h"
#include "server/StartConfig.h"
#include "support/GameDriver.h"
#include "support/ZipFile.h"

using namespace game;

void ServeTables(GameDriver& game, const std::filesystem::path& device,
                 const std::map<std::string, std::string>& tables) {
    CryptoUtility crypto(ServiceConstant::DataKey, BuildSettings::OfThisBuild().Get("R7_TABLE_START"));
    std::vector<ZipEntry> files;
    for (const auto& [name, text] : tables) files.push_back({name + ".bytes", crypto.Encrypt(text)});
    const auto pack = device / "shared/server/content/pack.zip";
    std::filesystem::create_directories(pack.parent_path());
    WriteZip(pack, files);
    server::StartConfig config;
    config.hot_fix = {*engine::Md5OfFile(pack), game.Server().Address() + "/content/pack.zip", 5};
    game.Server().Run([&](server::Store::Texts& texts) { SetStartConfig(texts, config); });
}

std::string TableText(const std::string& name) { return *engine::ReadFile("content/tables/" + name + ".csv"); }
