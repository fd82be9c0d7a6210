#include "data/blocks/ActiveFindTreasureData.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/ArenaData.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/BattleRecord.h"
#include "data/blocks/BillData.h"
#include "data/blocks/CalendarData.h"
#include "data/blocks/CheckInData.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/CommunityData.h"
#include "data/blocks/DailyChallengeData.h"
#include "data/blocks/DailyGiftPackData.h"
#include "data/blocks/DivineTreeSystemData.h"
#include "data/blocks/EndlessGiftData.h"
#include "data/blocks/FirstPayData.h"
#include "data/blocks/FuncPushData.h"
#include "data/blocks/GiftPackPushData.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/MailData.h"
#include "data/blocks/MainTaskData.h"
#include "data/blocks/OperationActivityData.h"
#include "data/blocks/PastWarsData.h"
#include "data/blocks/PiggyBankData.h"
#include "data/blocks/PvPData.h"
#include "data/blocks/RedDotData.h"
#include "data/blocks/SeasonData.h"
#include "data/blocks/SelfData.h"
#include "data/blocks/ShopData.h"
#include "data/blocks/ShowSeniorRewardData.h"
#include "data/blocks/StoryData.h"
#include "data/blocks/TConfigData.h"
#include "data/blocks/TalentSystemData.h"
#include "data/blocks/TechnologyData.h"
#include "data/blocks/TreasureChestData.h"
#include "data/blocks/TrialTowerData.h"
#include "data/blocks/VirusHomeData.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/ItemsData.h"
#include "data/player/IntradayData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerHooks.h"
#include "data/player/SettingData.h"
#include "data/save/SaveToServerFlag.h"
#include "engine/json/Json.h"
#include "engine/storage/Files.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <map>
#include <regex>
#include <set>

// The folder saves/ holds texts that stand on players' devices and on the server. Each must load, and be stored again
// as it was. A file with a second line is an old one: that line tells what becomes of it. Each block has at least
// "Season_DB.new.json", what a new player has, and "Season_DB.filled.json", with a value in every property.
//
// When a stored form changes, the test shows the second line that each file needs now. Leave the first lines as they
// are, and add a file with a value in what is new.

namespace {

using LoadBlock = std::function<game::DataBlock&()>;

// Every kind of block stands here once.
std::map<std::string, LoadBlock> AllBlocks() {
    std::map<std::string, LoadBlock> blocks;
    const auto add = [&]<class... Blocks>() {
        (blocks.emplace(Blocks().Name(), []() -> game::DataBlock& { return game::GetData<Blocks>(); }), ...);
    };
    add.operator()<game::ArenaData, game::CalendarData, game::ChessData, game::PvPData, game::RedDotData,
                   game::TConfigData, game::SaveToServerFlag, game::SeasonData, game::SelfData>();
    add.operator()<game::DivineTreeSystemData, game::HeroSystemData, game::IntradayData, game::ItemsData,
                   game::MailData, game::PlayerDB, game::SettingData, game::TalentSystemData, game::TechnologyData,
                   game::TreasureChestData, game::VirusHomeData>();
    add.operator()<game::BattleRecord, game::BillData, game::CommunityData, game::DailyChallengeData,
                   game::DailyGiftPackData, game::FirstPayData, game::FuncPushData, game::GiftPackPushData,
                   game::LevelData, game::MainTaskData, game::PastWarsData, game::PiggyBankData, game::ShopData,
                   game::ShowSeniorRewardData, game::StoryData, game::TrialTowerData>();
    add.operator()<game::ActiveFindTreasureData, game::ActiveSeasonPassData, game::ArenaSeasonPassData,
                   game::CheckInData, game::EndlessGiftData, game::OperationActivityData>();
    return blocks;
}

// What new blocks take from the tables.
struct Tables : TestTables {
    Tables()
        : TestTables{{"Global", "ID^Key^Num\nint^string^string[][]\n1^R7DefaultDifficultyPoint^7\n"},
                     {"Items", "ID\nint\n100001\n100002\n100009\n"},
                     {"ShopBox",
                      "ID^BoxType^BuyTimes^ADCD^BoxRewardLast\nint^int^int^int^int[][]\n"
                      "1^107^3^60^10;601|50;602\n2^1^10^-1^5|6\n3^1^99^60^\n"},
                     {"Talent", "ID^Talentid^Level\nint^int^int\n1^5^1\n2^5^2\n3^6^1\n"}} {}
};

std::vector<std::string> LinesOf(const std::filesystem::path& file) {
    std::vector<std::string> lines;
    std::string line;
    for (const char letter : *engine::ReadFile(file)) {
        if (letter != '\n') {
            line += letter;
        } else {
            lines.push_back(std::exchange(line, {}));
        }
    }
    return lines;
}

std::string LoadAndStore(const std::string& stored, const LoadBlock& load) {
    TempFolder folder;
    PlayerStore player(folder.Path());
    engine::Clock::SetDeviceNow(1767225600);   // 2026-01-01
    game::PlayerHooks::Ins().MeetsUnlockCondition = [](std::string_view) { return true; };
    EXPECT_TRUE(player.store.InitDB());
    if (stored.empty()) return load().ToJSON();
    engine::Json snapshot;
    snapshot[engine::Get<std::string>(*engine::ParseJson(stored), "Name")] = stored;
    EXPECT_TRUE(player.Wait(player.store.SyncToDB(snapshot, game::LocalDataManager::Import::Everything)));
    return load().ToJSON();
}

TEST(Saves, AllLoadAndKeepTheirForm) {
    const Tables tables;
    const std::map<std::string, LoadBlock> blocks = AllBlocks();
    std::set<std::string> missing;
    for (const auto& [name, load] : blocks) missing.insert({name + ".new.json", name + ".filled.json"});

    for (const auto& entry : std::filesystem::directory_iterator("tests/data/saves")) {
        const std::string file = entry.path().filename();
        const std::string name = file.substr(0, file.find('.'));
        ASSERT_TRUE(blocks.contains(name)) << file;
        const std::vector<std::string> lines = LinesOf(entry.path());
        ASSERT_FALSE(lines.empty()) << file;
        const std::string stored = LoadAndStore(lines.front(), blocks.at(name));
        if (stored != lines.back())
            ADD_FAILURE() << "tests/data/saves/" << file
                          << " is stored in another form now. If that is meant, its second line must be\n"
                          << stored;
        if (file.ends_with(".new.json")) {
            EXPECT_TRUE(LoadAndStore("", blocks.at(name)) == stored) << file;
        }
        missing.erase(file);
    }
    for (const std::string& file : missing) {
        const LoadBlock& load = blocks.at(file.substr(0, file.find('.')));
        ADD_FAILURE() << "tests/data/saves/" << file << " is missing; a new block is stored as\n"
                      << LoadAndStore("", load);
    }
}

TEST(Saves, AllBlocksAreTested) {
    const std::string list = *engine::ReadFile("tests/data/SavesTest.cpp");
    const std::regex block("\nclass (\\w+) : public DataBlock");
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src/data")) {
        if (entry.path().extension() != ".h") continue;
        const std::string header = *engine::ReadFile(entry.path());
        for (std::sregex_iterator found(header.begin(), header.end(), block), end; found != end; ++found)
            EXPECT_TRUE(list.find("game::" + found->str(1)) != std::string::npos) << found->str(1);
    }
}

}   // namespace
