/*
 * Holds the names of the data blocks in a single list macro, DB_NAMES, which is expanded twice
 * with different meanings of X. One expansion declares a constant for each name, the other fills
 * the array that GetAllDBNameList returns. A new block therefore needs one new line in the list
 * and nothing else here. A constant can be renamed together with its uses, but a changed string no
 * longer matches the data stored under the old one. Strings that differ only in form, such as
 * LOCAL_SETTING and LocalSetting, are separate entries.
 */
#pragma once

#include <array>
#include <string_view>

namespace game {

// clang-format off
#define DB_NAMES(X) \
    X(PlayDBName, "PlayerDB") \
    X(IntradayData, "IntradayDB") \
    X(LocalSettingDBName, "LOCAL_SETTING") \
    X(BuildingPreDBName, "BUILDING_") \
    X(FunctionPreDBName, "FUNCTION_") \
    X(MainTaskDBName, "MainTask") \
    X(DailyChallengeDBName, "DailyChallengeDaya") \
    X(TrialTowerDBName, "TrialTower_DB") \
    X(PastWarsDBName, "PastWars_DB") \
    X(ShopDBName, "Shop_DB") \
    X(ConfigDBName, "ConfigDATA") \
    X(CommunityDBName, "Community") \
    X(EquipRoleDBName, "Equip_Role_DB") \
    X(EquipSystemName, "Equip_System_DB") \
    X(TalentSystemName, "Talent_System_DB") \
    X(ChipRoleDBName, "Chip_Role_DB") \
    X(ChipSystemName, "Chip_System_DB") \
    X(PetRoleDBName, "Pet_Role_DB") \
    X(PetSystemName, "Pet_System_DB") \
    X(TechnologyDBName, "Technology_DB") \
    X(LevelDBName, "Level_DB") \
    X(StoryDBName, "Story_DB") \
    X(ItemsDBName, "Items_DB") \
    X(UnlockMapDBName, "UnlockMap_DB") \
    X(UnlockResDBName, "UnlockRes_DB") \
    X(CheckInDBName, "CheckIn_DB") \
    X(ShowSeniorDBName, "ShowSenior_DB") \
    X(LocalSetting, "LocalSetting") \
    X(ActivityDBName, "Activity_DB") \
    X(PiggyBankDBName, "PiggyBank_DB") \
    X(FirstPayDBName, "FirstPay_DB") \
    X(ActiveSeasonPassDBName, "ActiveSeasonPass_DB") \
    X(ActiveTaskDBName, "ActiveTask_DB") \
    X(GifPackPushDBName, "GifPackPush_New_DB") \
    X(FuncPushDBName, "FuncPushData_DB") \
    X(DailyGiftPackDBName, "DailyGiftPack_DB") \
    X(VirusHomeDBName, "VirusHome_DB") \
    X(ArenaSystemDBName, "ArenaSystem_DB") \
    X(PvPSystemDBName, "PvPSystem_DB") \
    X(PVPBattleDBName, "PVPBattle_DB") \
    X(HeroSystemName, "HeroSystem_DB") \
    X(HeroRoleDBName, "HeroRole_DB") \
    X(BattleRecordDNname, "BattleRecord_DB") \
    X(WheelDrawDBName, "WheelDraw_DB") \
    X(EndlessGiftDBName, "EndlessGift_DB") \
    X(ActiveMixData, "ActiveMix_DB") \
    X(ActiveFindTreasureDBName, "ActiveFindTreasure_DB") \
    X(OperationActivityDBName, "OperationActivity_DB") \
    X(DivineTreeSystemName, "DivineTreeSystem_DB") \
    X(RankDBName, "Rank_DB") \
    X(TreasureChestName, "TreasureChest_DB") \
    X(SelfDBName, "Self_DB") \
    X(ArenaSeasonPassDBName, "ArenaSeasonPass_DB") \
    X(SeasonDBName, "Season_DB") \
    X(ChessDBName, "Chess_DB") \
    X(MailDBName, "Mail_DB") \
    X(BillDBName, "Bill_DB") \
    X(CalendarDBName, "Calendar_DB") \
    X(RedDotDBName, "RedDot_DB")
// clang-format on

// The tables of the player's data, one for each kind of block. Stored data and the server know the blocks by these
// names; some belong to features that are gone.
struct DBNameConfig {
// Turns X(ShopDBName, "Shop_DB") into a string_view constant ShopDBName with the value "Shop_DB".
// A constant listed twice doesn't compile, but a string listed twice goes unnoticed.
#define DB_NAME(constant, name) static constexpr std::string_view constant = name;
    DB_NAMES(DB_NAME)
#undef DB_NAME

    // Not a feature's block and not in the list: what the game notes about saving itself.
    static constexpr std::string_view SaveToServerFlag = "SaveToServerFlag";

    // Returns the strings in the order of the list, PlayerDB first, built at compile time if used
    // in a constant expression. SaveToServerFlag is not among them, so code that goes through the
    // blocks has to handle it by itself.
    static constexpr auto GetAllDBNameList() {
// The same helper name with another body, which is why the first definition had to be undefined
// before.
#define DB_NAME(constant, name) std::string_view(name),
        // The size follows from the number of entries; the comma after the last one is allowed in
        // a braced list.
        return std::to_array({DB_NAMES(DB_NAME)});
#undef DB_NAME
    }
};

}   // namespace game
