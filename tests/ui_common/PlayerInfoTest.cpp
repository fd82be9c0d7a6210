#include "ui_common/profile/PlayerInfoWindow.h"

#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Octopus = 6, Mermaid = 7, SilverFrame = 102 };

bool IsNew(int icon) { return PlayerManager::Ins().IsNewUnlockAvatar(icon); }

}   // namespace

TEST(PlayerInfo, RedDotsGoOnceThePlayerHasLooked) {
    GameDriver game;
    game.EnterCity();
    const auto unlockAll = [] {
        PlayerManager::Ins().ClearNewUnlockAvatar();
        for (const int icon : {Mermaid, Octopus, SilverFrame}) PlayerManager::Ins().UnlockAvatar(icon);
    };
    unlockAll();
    game.Tap("CityWin/com_avator");
    game.Tap("PlayerInfoWin/list_avatar/4");   // the first one behind the four that all have
    EXPECT_FALSE(IsNew(Octopus));
    EXPECT_TRUE(IsNew(Mermaid));
    game.Tap("PlayerInfoWin/btn_close");
    game.Step(0.2s);
    EXPECT_FALSE(IsNew(Mermaid));
    EXPECT_TRUE(IsNew(SilverFrame));   // he never saw the frames

    game.Tap("CityWin/com_avator");
    game.Tap("PlayerInfoWin/tab2");
    game.Tap("PlayerInfoWin/list_avatar_frame/1");
    game.Tap("PlayerInfoWin/btn_active");
    game.Tap("PlayerInfoWin/btn_close");
    game.Step(0.2s);
    EXPECT_FALSE(IsNew(SilverFrame));
    EXPECT_EQ(GetData<PlayerDB>().AvatarFrameID, int(SilverFrame));
    EXPECT_EQ(GetData<PlayerDB>().AvatarID, 1);
}
