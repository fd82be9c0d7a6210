#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "framework/language/LanguageManager.h"
#include "framework/settings/BuildSettings.h"
#include "framework/table/TableManager.h"
#include "net/ServiceConstant.h"
#include "server/StartConfig.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "support/ZipFile.h"
#include "tables/GuideLanguageCfg.h"
#include "tables/HatchMonsterTypeCfg.h"

#include <gtest/gtest.h>

TEST(TablePack, ServesTheRunThatFetchesIt) {
    const TempFolder device;
    GameDriver game(device.Path());
    game::CryptoUtility crypto(game::ServiceConstant::DataKey,
                               game::BuildSettings::OfThisBuild().Get("R7_TABLE_START"));
    const auto pack = device / "shared/server/content/pack.zip";
    std::filesystem::create_directories(pack.parent_path());
    WriteZip(pack, {{"HatchMonsterType.bytes", crypto.Encrypt("ID\nint\n777\n")},
                    {"GuideLanguage.bytes", "damaged"},
                    {"Language.bytes",
                     crypto.Encrypt(*engine::ReadFile("content/tables/Language.csv") + "PackText^^c^Ahoy^t^i\n")}});
    server::StartConfig config;
    config.hot_fix = {*engine::Md5OfFile(pack), game.Server().Address() + "/content/pack.zip", 5};
    game.Server().Run([&](server::Store::Texts& texts) { SetStartConfig(texts, config); });

    game.EnterCity();
    EXPECT_NE(game::TableManager::Ins().GetTableData<game::HatchMonsterTypeCfg>(777), nullptr);
    EXPECT_EQ(game::LanguageManager::Ins().GetString("PackText", game::LanguageEnum::English), "Ahoy");
    EXPECT_TRUE(game::TableManager::Ins().GetTable<game::GuideLanguageCfg>()) << "the built-in one serves";
}
