#pragma once

#include "data/record/DataBlock.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

// The player record: level, trophies, counters, purchases, choices. Nearly every feature reads or writes it, as
// GetData<PlayerDB>() or PlayerManager::Ins().PlayerData(). The members are stored in declaration order.
//
// Counters run for the player's lifetime unless they say "today"; IntradayData holds where they stood this morning. A
// date list is a date and time, see DateList.h. Seconds count from 1970.
class PlayerDB : public DataBlock {
    using Numbers = std::vector<int>;
    using Counts = engine::OrderedMap<int, int>;
    using Flags = engine::OrderedMap<int, bool>;
    using NumbersById = engine::OrderedMap<int, Numbers>;

public:
    PlayerDB();

    Property<bool> IsCodeDiscardClick{this, "IsCodeDiscardClick"};   // the gift-code window was turned down

    // Versions such as "1.4". The first is the one that the player started with; it is set when first read.
    Property<std::optional<std::string>> NewPlayerVersion{this, "NewPlayerVersion"};
    Property<std::optional<std::string>> AnnouncementRewardVersion{this, "AnnouncementRewardVersion"};
    Property<std::optional<std::string>> VersionPreviewRewardVersion{this, "VersionPreviewRewardVersion"};

    Property<Numbers> OldGift{this, "OldGift"};                       // seen gifts of the seven-day tasks
    Property<Numbers> PotatoGiftPopTime{this, "PotatoGiftPopTime"};   // date list
    Property<Numbers> ChapterAchievement{this, "ChapterAchievement"};
    Property<int> IsPotatoGiftBuy{this, "IsPotatoGiftBuy"};
    Property<int> ChangeNameTimes{this, "ChangeNameTimes"};
    Property<std::string> NickName{this, "NickName"};   // use PlayerManager::GetPlayerName
    Property<engine::OrderedMap<std::string, int>> EndlessGift{this, "EndlessGift"};

    Property<int> IsFirstCombatComplete{this, "IsFirstCombatComplete"};
    Property<int> IsOldUser{this, "IsOldUser", -1};   // -1: not decided yet

    Property<int> AdDimondTimes{this, "AdDimondTimes"};       // today
    Property<int> FreeDimondTimes{this, "FreeDimondTimes"};   // today
    Property<int> FreeGoldTimes{this, "FreeGoldTimes"};       // today
    Property<int> IsGetOldUserReward{this, "IsGetOldUserReward"};

    Property<int> Lv{this, "Lv", 1};
    Property<int> LastLoginTime{this, "LastLoginTime", -1};   // day number of the last daily change; -1: never

    Property<int> KillMonsterNum{this, "KillMonsterNum"};
    Property<int> ChallengeTimes{this, "ChallengeTimes"};   // main-level battles entered
    Property<int> CompleteTimes{this, "CompleteTimes"};     // battles played to their end
    Property<int> BuyShopGoogdsTimes{this, "BuyShopGoogdsTimes"};
    Property<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};
    Property<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Property<int> LoginDays{this, "LoginDays"};
    Property<int> ShowAnnouncement{this, "ShowAnnouncement", 1};
    Property<int> HeroCombineTimes{this, "HeroCombineTimes"};   // merges on the battle board

    Property<Numbers> SevenUnlockTime{this, "SevenUnlockTime"};   // date list, start of the seven-day activity
    Property<Numbers> RegistTime{this, "RegistTime"};             // date list
    Property<Numbers> GetCodeIds{this, "GetCodeIds"};

    Property<Counts> CollectResTimes{this, "CollectResTimes"};     // by resource
    Property<Counts> GiftTimes{this, "GiftTimes"};                 // purchases by gift pack
    Property<Counts> ExchangeTimes{this, "ExchangeTimes"};         // by exchange
    Property<Counts> ActivitStartTime{this, "ActivitStartTime"};   // seconds, by activity type
    Property<Counts> PayAdTimes{this, "PayAdTimes"};               // bought with rewarded ads, by type
    Property<Counts> DailyRechage{this, "DailyRechage"};           // hundredths of the price, by day number
    Property<Counts> BuildingRedDot{this, "BuildingRedDot"};
    Property<Counts> GetItmesNum{this, "GetItmesNum"};                     // ever acquired, by item
    Property<Counts> CostItemsNum{this, "CostItemsNum"};                   // ever spent, by item
    Property<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};   // by type of shop box
    Property<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};           // by camp
    Property<Counts> PetUpgradeTimes{this, "PetUpgradeTimes"};             // by type
    Property<Counts> FruitComposeTimes{this, "FruitComposeTimes"};         // by quality
    Property<Counts> HeroComposeTimes{this, "HeroComposeTimes"};           // by quality
    Property<Numbers> ConditionGuideIds{this, "ConditionGuideIds"};        // completed tutorials

    // The first recharge, as old versions stored it.
    Property<bool> IsFirstRecharge{this, "IsFirstRecharge"};
    Property<Numbers> FirstRechargeTime{this, "FirstRechargeTime"};
    Property<Numbers> FirstRechargeReceive{this, "FirstRechargeReceive"};

    Property<Numbers> FirstRechargePopTime{this, "FirstRechargePopTime"};             // date list
    Property<Numbers> SevenActivityPopTime{this, "SevenActivityPopTime"};             // date list
    Property<Numbers> NewFirstRechargeBuyIds{this, "NewFirstRechargeBuyIds"};         // packs, as they were bought
    Property<NumbersById> NewFirstRechargeReceive{this, "NewFirstRechargeReceive"};   // days taken, by pack
    Property<NumbersById> NewFirstRechargeBuyTime{this, "NewFirstRechargeBuyTime"};   // date lists by pack

    Property<int> AdGoldTimes{this, "AdGoldTimes"};   // today
    Property<int> PatrolTimes{this, "PatrolTimes"};
    Property<int> AdTicketTimes{this, "AdTicketTimes"};   // today
    Property<bool> CanPetShow{this, "CanPetShow"};
    Property<int> BuyTicketWithDiamondTimes{this, "BuyTicketWithDiamondTimes"};   // today
    Property<int> BuyAreneTicketWithDiamondTimes{this, "BuyAreneTicketWithDiamondTimes"};
    Property<int> RechageAmount{this, "RechageAmount"};

    Property<NumbersById> AllFundBuy{this, "AllFundBuy"};   // bought levels by type of fund
    // Levels whose reward was taken, by type of fund and row.
    Property<engine::OrderedMap<int, NumbersById>> AllFundReceive{this, "AllFundReceive"};

    Property<Counts> GiftPackLoopDict{this, "GiftPackLoopDict"};                   // by period
    Property<Counts> GiftPackRefreshCountDict{this, "GiftPackRefreshCountDict"};   // by period
    Property<Numbers> EndlessGiftStartTime{this, "EndlessGiftStartTime"};
    Property<Flags> SystemUnlockFlag{this, "SystemUnlockFlag"};   // rows whose first unlock was noted

    // Seconds. A card that never ends has the largest number as its deadline.
    Property<int64_t> LastDiamondMonthCardReceiveTime{this, "LastDiamondMonthCardReceiveTime"};
    Property<int64_t> DiamondMonthCardDeadline{this, "DiamondMonthCardDeadline"};
    Property<int64_t> AdMonthCardDeadline{this, "AdMonthCardDeadline"};

    Property<int> SpeedIndex{this, "SpeedIndex"};
    Property<engine::OrderedMap<std::string, int>> MailSeenList{this, "MailSeenList"};   // always 0, by mail

    Property<int> AvatarID{this, "AvatarID"};             // 0: none chosen yet
    Property<int> AvatarFrameID{this, "AvatarFrameID"};   // 0: none chosen yet
    Property<Flags> UnlockAvatarList{this, "UnlockAvatarList"};
    Property<Flags> NewUnlockAvatarList{this, "NewUnlockAvatarList"};   // not looked at yet

    Property<int> CupNum{this, "CupNum"};   // trophies of the main ladder
    Property<int> MaxCupNum{this, "MaxCupNum"};
    Property<Numbers> CupReceiveRankLevels{this, "CupReceiveRankLevels"};   // ranks whose reward was taken
    Property<int64_t> LastExtraCupReceiveTime{this, "LastExtraCupReceiveTime"};
    Property<int> ExtraCupReceiveCount{this, "ExtraCupReceiveCount"};
    Property<int64_t> LastFailedCupProtectTime{this, "LastFailedCupProtectTime"};
    Property<int> FailedCupProtectCount{this, "FailedCupProtectCount"};
    Property<int> CombatFailCount{this, "CombatFailCount"};   // main battles lost in a row
    Property<int> CupAddNum{this, "CupAddNum"};               // won or lost, not in CupNum yet
    Property<int> LuckyPoint{this, "LuckyPoint"};             // how hard computer opponents are

    Property<int> ChessVipCount{this, "ChessVipCount"};
    Property<int> AutoChessCupNum{this, "AutoChessCupNum"};
    Property<int> AutoChessPlayTimes{this, "AutoChessPlayTimes"};

    void SaveNow() { OnPropertyChanged(); }

    void AddConditionGuideId(int id) { ConditionGuideIds.Edit().push_back(id); }
    bool CheckConditionGuideId(int id) const;

    // Of a period of the daily gift packs: 2 day, 3 week, 4 month.
    void SetGiftPackLoop(int id, int loop) { GiftPackLoopDict.Edit().Set(id, loop); }
    int GetGiftPackLoop(int id) const { return GiftPackLoopDict->Get(id); }
    void AddGiftPackRefreshCount(int id) { ++GiftPackRefreshCountDict.Edit()[id]; }
    int GetGiftPackRefreshCount(int id) const { return GiftPackRefreshCountDict->Get(id); }

    bool OnCompatible(const engine::Json& stored, int oldVer) override;
    void OnLoaded() override { ReportCups(); }

    // Nothing in the game calls these yet.

    // The speed of battles: what the player reads, and the time scale behind it.
    void SwitchSpeed();
    int GetSpeedIndex() const { return SpeedIndex; }
    float GetCurShowSpeed() const;
    float GetCurTimeSpeed() const;

private:
    void ReportCups() const;

    engine::Subscription _cupChange;
};

}   // namespace game
