/*
 * Checks when a feature of the game opens, when it is merely shown as locked, and when its opening
 * is announced. The fixture writes a table of four features, and Reach sets the level, player
 * level and trophies that the conditions are measured against. The tests then ask a fresh
 * SystemUnlockManager, which also consults and updates flags in the player's data.
 */
#include "ui_common/unlock/SystemUnlockManager.h"

#include "data/blocks/FuncPushData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "tests/data/PlayerFixture.h"

using namespace game;
using enum PlayerSystemUnlock;

namespace {

class SystemUnlock : public PlayerFixture {
protected:
    // Type1 and Type2 each take the Pram beside them. Shop has two conditions and Bag none. PVP
    // has a pop-up and a separate, lower condition for being shown, 50 trophies against 100 for
    // opening.
    SystemUnlock()
        : PlayerFixture{{"SystemUnlock",
                         "ID^SystemUnlock^IsPopView^Type1^Pram1^Type2^Pram2^ShowLockType^ShowLockPram\n"
                         "int^string^int^int^int^int^int^int^int\n"
                         "1^Shop^0^1^5^3^3^0^0\n"
                         "2^Bag^0^0^0^0^0^0^0\n"
                         "3^PVP^1^4^100^0^0^4^50\n"
                         "4^Chip^0^2^0^0^0^0^0\n"}} {}

    void Reach(int level, int playerLevel, int trophies) {
        GetData<LevelData>().CurrentLevel = level;
        GetData<PlayerDB>().Lv = playerLevel;
        GetData<PlayerDB>().MaxCupNum = trophies;
    }
};

}   // namespace

TEST_F(SystemUnlock, OpensWithBothConditionsAndTellsTheMissingOne) {
    struct Case {
        int Level, PlayerLevel, Trophies;
        PlayerSystemUnlock System;
        bool IsOpen, IsShown;
        int MissingType, MissingValue;
    };
    // Type 1 needs a level above its value: Shop is closed at 5 and open at 6. Types 3 and 4 are
    // content with the value itself, player level 3 or 50 trophies. Chip's type 2 stays closed
    // even at the highest numbers here. The open Shop still reports 3 and 3, so the reported
    // condition alone doesn't mean that something is missing.
    const Case cases[] = {
        {1, 1, 0, Bag, true, true, 0, 0},        {5, 3, 0, Shop, false, false, 1, 5},
        {6, 2, 0, Shop, false, false, 3, 3},     {6, 3, 0, Shop, true, true, 3, 3},
        {9, 9, 49, PVP, false, false, 4, 100},   {9, 9, 50, PVP, false, true, 4, 100},
        {99, 99, 999, Chip, false, false, 2, 0},
    };
    SystemUnlockManager unlocks;
    for (const Case& each : cases) {
        SCOPED_TRACE(testing::Message() << int(each.System) << " at level " << each.Level);
        Reach(each.Level, each.PlayerLevel, each.Trophies);
        // New for each case, so that Bag, which has no conditions, leaves the zeros in place.
        SystemUnlockStruct missing;
        EXPECT_EQ(unlocks.CheckSystemUnlock(each.System, &missing), each.IsOpen);
        EXPECT_EQ(unlocks.CheckSystemCanShow(each.System), each.IsShown);
        EXPECT_EQ(missing.Type, each.MissingType);
        EXPECT_EQ(missing.UnlockLv, each.MissingValue);
    }
}

TEST_F(SystemUnlock, AFeatureWithAPopUpWaitsForIt) {
    SystemUnlockManager unlocks;
    Reach(1, 1, 100);
    EXPECT_TRUE(unlocks.CheckSystemUnlockCondition(PVP));
    EXPECT_FALSE(unlocks.CheckSystemUnlock(PVP));
    // The key is "SystemUnlock_" followed by the feature's name. Until it is set, the condition is
    // met but the feature counts as locked.
    GetData<FuncPushData>().PushFlag.Edit().Set("SystemUnlock_PVP", true);
    EXPECT_TRUE(unlocks.CheckSystemUnlock(PVP));
    // Flag 3 is PVP's ID in the table; it is set once the feature has opened.
    EXPECT_TRUE(GetData<PlayerDB>().SystemUnlockFlag->Get(3));
}

TEST_F(SystemUnlock, FirstOpeningsAreAnnouncedOnceInTheOrderOfTheTable) {
    SystemUnlockManager unlocks;
    std::string announced;
    const auto heard =
        ZaveDedi::EventMgr().Add(EventConfig::SystemUnlock::SystemUnlockFirst,
                                 [&](const SystemFirstUnlock& unlock) { announced += unlock.Name + " "; });
    Reach(6, 3, 100);
    unlocks.RefreshUnPopFuncUnlockState();
    // The second refresh must add nothing to the text.
    unlocks.RefreshUnPopFuncUnlockState();
    // PVP meets its condition with 100 trophies but is left out because it has a pop-up, and Chip
    // is still closed.
    EXPECT_EQ(announced, "Shop Bag ");
}
