#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/profile/ProsperityUpgradeWindow.h"

#include <gtest/gtest.h>

#include <optional>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum Item {
    Gold = 100001,
    Diamond = 100002,
    Chart = 100127,
    Key = 100132,
    WelcomeChest = 100131,
    SupplyCrate = 100201
};

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }

}   // namespace

// The first minutes of a player who has read nothing.
TEST(Newcomer, FindsPresentsAndKeepsThem) {
    TempFolder device;
    std::optional<GameDriver> game(std::in_place, device.Path());
    game->EnterCity();
    EXPECT_EQ(Held(Gold), 2500);

    game->Tap("CityWin/com_avator");
    game->Tap("PlayerInfoWin/list_avatar/2");
    game->Tap("PlayerInfoWin/btn_active");
    game->Tap("PlayerInfoWin/btn_close");
    const int avatar = GetData<PlayerDB>().AvatarID;
    EXPECT_EQ(avatar, 3);

    // A chest from the crew: twice tapped, once opened. It brings the second level, with its own reward.
    game->Tap("CityWin/list_right_btn_system/0");
    game->Tap("BackpackWin/list_content/0");
    game->Step(0.5s);
    game->Tap("ResPopWin/btn_open");
    game->Step(3s);
    EXPECT_EQ(Held(WelcomeChest), 0);
    EXPECT_EQ(Held(Gold), 2500 + 800 + 600);
    EXPECT_EQ(Held(Diamond), 60);
    EXPECT_EQ(GetData<PlayerDB>().Lv, 2);
    game->Tap("SeniorRewardWin/action");   // the first hero
    game->Step(1s);
    const auto* levelUp = game->Find<ProsperityUpgradePresenter>();
    ASSERT_TRUE(levelUp);
    EXPECT_EQ(levelUp->View().Content()->Alpha(), 0) << "it waits for the rewards to close";
    game->Tap(540, 1700);   // beside the rewards
    game->Step(1s);
    EXPECT_EQ(levelUp->View().Content()->Alpha(), 1);
    game->Tap("ProsperityUpgradeWin/btn_mask");

    EXPECT_EQ(CityEntries::StateOf("Bag"), BtnState::ShowRedPonit);

    // Two crates of choice: one for diamonds, one for a key; a third isn't there.
    game->Tap("BackpackWin/list_content/0");
    game->Tap("PropSelectInfoWin/btn_submit");
    game->Tap("PropSelectWin/list_item/1/plus");
    game->Tap("PropSelectWin/list_item/2/plus");
    game->Tap("PropSelectWin/list_item/2/plus");
    game->Tap("PropSelectWin/btn_submit");
    game->Step(1s);
    EXPECT_EQ(Held(SupplyCrate), 0);
    EXPECT_EQ(Held(Diamond), 100);
    EXPECT_EQ(Held(Key), 1);
    game->Tap("RewardPopWin/btn_mask");
    EXPECT_EQ(CityEntries::StateOf("Bag"), BtnState::HideRedPoint);   // nothing is left to open

    // Sells half of the star charts.
    game->Tap("CityWin/list_right_btn_system/0");
    game->Tap("BackpackWin/list_content/0");
    game->Step(0.5s);
    game->Tap("ResPopWin/btn_sell");
    game->Tap("GoodTipsWin/btn_submit");
    game->Step(3s);
    EXPECT_EQ(Held(Chart), 4);
    EXPECT_EQ(Held(Gold), 3900 + 4 * 20);

    game.reset();
    game.emplace(device.Path());
    game->EnterCity();
    EXPECT_EQ(Held(Gold), 3980);
    EXPECT_EQ(Held(Diamond), 100);
    EXPECT_EQ(GetData<PlayerDB>().AvatarID, avatar);
}
