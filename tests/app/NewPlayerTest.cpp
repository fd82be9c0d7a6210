#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <map>

using namespace std::chrono_literals;

using game::GetData;
using game::PlayerDB;
using game::PlayerManager;
using game::SimDataManager;
using game::GameConfig::ItemId::Gold;

namespace {

std::map<int, int> Stock() {
    std::map<int, int> counts;
    for (const game::ItemsStruct& item : SimDataManager::Ins().GetAllItems()) {
        EXPECT_TRUE(item.Config) << "the table lacks item " << item.Id;
        counts[item.Id] = item.Num;
    }
    return counts;
}

}   // namespace

TEST(NewPlayer, StartsWithTheStockAndFindsWhatHeDidTheNextTime) {
    std::map<int, int> stock;
    for (const auto& [id, count] : game::GameConfig::WarehouseInitRes)
        if (count > 0) stock[id] = count;
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        EXPECT_EQ(Stock(), stock);
        EXPECT_EQ(GetData<PlayerDB>().LoginDays, 1);
        EXPECT_NE(PlayerManager::Ins().GetPlayerAvatar(), nullptr);
        EXPECT_NE(PlayerManager::Ins().GetPlayerAvatarFrame(), nullptr);

        SimDataManager::Ins().ChangeResItemNum(Gold, 700, "TaskMain");
        SimDataManager::Ins().ChangeResItemNum(Gold, -2000, "ShopBuy");
        stock[Gold] -= 1300;
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(Stock(), stock);
    EXPECT_EQ(GetData<PlayerDB>().LoginDays, 1);
}

// Nothing answers at this proxy, as none could reach the game's own server.
TEST(NewPlayer, GetsInAlthoughTheEnvironmentNamesAProxy) {
    constexpr const char* names[] = {"http_proxy", "all_proxy"};
    for (const char* name : names) setenv(name, "http://127.0.0.1:9", true);
    GameDriver game;
    game.EnterCity();
    for (const char* name : names) unsetenv(name);
}

TEST(NewPlayer, HisDeviceReportsTheFirstStartAndTheFirstDiamondSpent) {
    using namespace game::PlayerPrefsDefine;
    GameDriver game;
    game.EnterCity();
    EXPECT_EQ(engine::DevicePreferences().GetInt(CompleteRegistration), 1);

    constexpr int diamond = game::GameConfig::ItemId::Diamond;
    SimDataManager::Ins().ChangeResItemNum(diamond, -1, "ShopBuy");
    EXPECT_EQ(engine::DevicePreferences().GetInt(SpentCredits), 0) << "he has none";
    SimDataManager::Ins().ChangeResItemNum(diamond, 1, "TaskMain");
    SimDataManager::Ins().ChangeResItemNum(diamond, -1, "ShopBuy");
    EXPECT_EQ(engine::DevicePreferences().GetInt(SpentCredits), 1);
}

TEST(NewPlayer, WhoLooksAwayHasEverythingOnTheDisk) {
    GameDriver game;
    game.EnterCity();
    game.Step(3s);
    auto& player = GetData<PlayerDB>();
    ASSERT_FALSE(player.CheckNeedSave());
    ++player.WatchAdvertisementTimes;
    game.Step(0.1s);
    EXPECT_TRUE(player.CheckNeedSave()) << "changes wait for a second";

    engine::detail::appState->SetFocus(false);
    game.Step(0.1s);
    EXPECT_FALSE(player.CheckNeedSave());
}
