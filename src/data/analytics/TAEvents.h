/*
 * Keeps the texts of analytics as compile-time constants: event names directly in TAEvents, and
 * the reasons for gains and costs in two nested namespaces. Only the text on the right is
 * reported, so a constant can be renamed in the code while its text must stay. Many events have a
 * struct of the same name in TAParams, such as RankMatch, but Analytics::Track accepts any record
 * with any event, so the caller has to pair them correctly. HeroSystemData.cpp writes "hero_get"
 * as a literal, which has to stay equal to HeroGet here.
 */
#pragma once

#include <string_view>

// The names of analytics events. External reports rely on them, so never change one.
namespace game::TAEvents {

// Events.
inline constexpr std::string_view StartGameLoadingStart = "start_game_loading_start",
                                  StartGameLoadingEnd = "start_game_loading_end", SetAdTag = "set_ad_tag",
                                  AccRegister = "acc_register", AccLogin = "acc_login", AccLogout = "acc_logout",
                                  AccountOperation = "account_operation", Register = "register",
                                  NewplayerGuide = "newplayer_guide", ScoreType = "score_type",
                                  SystemUnlock = "system_unlock", ButtonClick = "button_click",
                                  ConnectUs = "connect_us", RankTurnResult = "rank_turn_result",
                                  RankBattleResult = "rank_battle_result", RankMatch = "rank_match",
                                  AutoChessResult = "autochess_result", AutoChessTurnResult = "autochess_turn_result",
                                  CompleteTask = "complete_task", CompleteActivityReward = "comlete_activ_reward",
                                  ShopBox = "shop_box", ShopDiamondBox = "shop_diamond_box",
                                  Task7DayFinish = "task7day_finish", Task7DayBuy = "task7day_buy",
                                  Task7DayActivity = "task7day_activity", Task7DayBox = "task7day_box",
                                  HeroLevel = "hero_level", RechargeOrderShipped = "recharge_order_shipped",
                                  RechargeGetCpOrderId = "recharge_get_cp_order_id", Recharge = "recharge",
                                  RechargePending = "recharge_pending", RechargeFail = "recharge_fail",
                                  CheckIn = "check_in", AdGet = "ad_get", AdPlaySuccess = "ad_play_success",
                                  RankboxGet = "rankbox_get", RankboxOpen = "rankbox_open",
                                  ActiveTemplate02_draw = "ActiveTemplate02_draw",
                                  ActiveTemplate02_total_draw = "ActiveTemplate02_total_draw",
                                  SeasonPassLevel = "season_pass_level", CaptainLevelUp = "captain_level_up",
                                  DiamondChange = "diamond_change", GoldChange = "gold_change",
                                  ArenaseasonpassLevelChange = "arenaseasonpass_level_change",
                                  ArenaseasonpassExpChange = "arenaseasonpass_exp_change",
                                  GiftPackPush = "gift_pack_push", GiftPackEnd = "gift_pack_end", HeroGet = "hero_get",
                                  GiftCode = "gift_code";

// Why the player gained or spent something.
namespace NewResChangeReason {
// Name and text are not always the same. Three families put an underscore before their last part:
// FightEndMain is "FightEnd_Main", FightWaveRewardPVP is "FightWaveReward_PVP" and ShopBoxNormal
// is "ShopBox_Normal". FightEndAd and ShopBoxConsume look like members of these families but have
// no underscore. So take the text from the constant and never build it from the name or from a
// prefix and a mode. An exchange has a reason for each side, such as PropExchangeConsume and
// PropExchangeReceive, which keeps what was paid apart from what was gained.
inline constexpr std::string_view
    UnLockTalent = "UnLockTalent",
    UpgradeTalent = "UpgradeTalent", FindTreasureStateReceive = "FindTreasureStateReceive",
    FindTreasureReceive = "FindTreasureReceive", FindTreasureConsume = "FindTreasureConsume",
    AnnouncementReceive = "AnnouncementReceive", ActiveSeasonPassReceive = "ActiveSeasonPassReceive",
    ActiveSeasonPassReceiveAll = "ActiveSeasonPassReceiveAll", ArenaSeasonPassBuyLv = "ArenaSeasonPassBuyLv",
    ArenaSeasonPassReceive = "ArenaSeasonPassReceive", ArenaSeasonPassReceiveAll = "ArenaSeasonPassReceiveAll",
    R7RankReceive = "R7RankReceive", R7BoxRewardReceive = "R7BoxRewardReceive",
    ChapterAchievementReceive = "ChapterAchievementReceive", PlayerExpChange = "PlayerExpChange",
    ActiveSeasonPassUpgrade = "ActiveSeasonPassUpgrade", SignReward = "SignReward",
    DailyChallengeConsume = "DailyChallengeConsume", DailyChallengeBoxReceive = "DailyChallengeBoxReceive",
    DailyChallengeBuyChallengeTimes = "DailyChallengeBuyChallengeTimes", DailyGiftReceive = "DailyGiftReceive",
    FruitWashConsume = "FruitWashConsume", EndlessRewardReceive = "EndlessRewardReceive",
    ShareFacebookReward = "ShareFacebookReward", ShareDiscardReward = "ShareDiscardReward",
    FeedbackReward = "FeedbackReward", AdGetGold = "AdGetGold", AdGetGood = "AdGetGood", GMItemAdd = "GMItemAdd",
    GiftPushReceive = "GiftPushReceive", GiftCodeReceive = "GiftCodeReceive", PotatoGiftReceive = "PotatoGiftReceive",
    PigGiftReceive = "PigGiftReceive", PropExchangeConsume = "PropExchangeConsume",
    PropExchangeReceive = "PropExchangeReceive", ProsperityUpgrade = "ProsperityUpgrade", FundReceive = "FundReceive",
    FirstChargeRewardReceive = "FirstChargeRewardReceive", MailReceive = "MailReceive",
    ChangeNameConsume = "ChangeNameConsume", AFKReward = "AFKReward", PVPBoxReceive = "PVPBoxReceive",
    PVPBuyChallengeTimes = "PVPBuyChallengeTimes", PVPLastRankReward = "PVPLastRankReward",
    PastWarRewardReceive = "PastWarRewardReceive", FightMainConsumeTicket = "FightMainConsumeTicket",
    SevenTaskBoxReceive = "SevenTaskBoxReceive", SevenTaskGiftReceive = "SevenTaskGiftReceive",
    TechnologyUnlock = "TechnologyUnlock", TreasureChestConsume = "TreasureChestConsume",
    VersionPreviewReceive = "VersionPreviewReceive", ActivityItemReset = "ActivityItemReset",
    TaskDailyActivityReset = "TaskDailyActivityReset", TaskWeeklyActivityReset = "TaskWeeklyActivityReset",
    TaskRewardReceive = "TaskRewardReceive", CardExchange = "CardExchange", HeroDecomposeGet = "HeroDecomposeGet",
    HeroUpgradeConsume = "HeroUpgradeConsume", HeroComposeConsume = "HeroComposeConsume",
    CaptainSkillPointReset = "CaptainSkillPointReset", FightRevive = "FightRevive", FightEndMain = "FightEnd_Main",
    FightEndDailyChallenge = "FightEnd_DailyChallenge", FightEndPastWars = "FightEnd_PastWars",
    FightEndArena = "FightEnd_Arena", FightEndPVP = "FightEnd_PVP", FightEndDevils = "FightEnd_Devils",
    FightEndAd = "FightEndAd", FightWaveRewardMain = "FightWaveReward_Main",
    FightWaveRewardDailyChallenge = "FightWaveReward_DailyChallenge",
    FightWaveRewardPastWars = "FightWaveReward_PastWars", FightWaveRewardArena = "FightWaveReward_Arena",
    FightWaveRewardPVP = "FightWaveReward_PVP", FightWaveRewardDevils = "FightWaveReward_Devils",
    ShopBoxNormal = "ShopBox_Normal", ShopBoxSuperior = "ShopBox_Superior", ShopBoxPet = "ShopBox_Pet",
    ShopBoxSuperiorPet = "ShopBox_SuperiorPet", ShopBoxS = "ShopBox_S", ShopBoxFruit = "ShopBox_Fruit",
    ShopBoxConsume = "ShopBoxConsume", ShopAdDiamond = "ShopAdDiamond", ShopFreeDiamond = "ShopFreeDiamond",
    ShopBuyItemConsume = "ShopBuyItemConsume", ShopBuyItemGet = "ShopBuyItemGet",
    ShopBuyItemDiamond = "ShopBuyItemDiamond", BagOpenBox = "BagOpenBox", ShopPayKeyGet = "ShopPayKeyGet",
    ShopPayDiamondGet = "ShopPayDiamondGet", ShopChapterReward = "ShopChapterReward", ShopResource = "ShopResource",
    DevilBuyChallengeTimes = "DevilBuyChallengeTimes", TeamUpChallengeTimes = "TeamUpChallengeTimes",
    MixBuyChallengeTimes = "MixBuyChallengeTimes", WheelDrawProgressReceive = "WheelDrawProgressReceive",
    WheelDrawOpenConsume = "WheelDrawOpenConsume", WheelDrawOpenReceive = "WheelDrawOpenReceive",
    WheelDrawExchangeConsume = "WheelDrawExchangeConsume", WheelDrawExchangeReceive = "WheelDrawExchangeReceive",
    ResourcesSell = "ResourcesSell", TeamShopExchange = "TeamShopExchange", ArenaBoxReceive = "ArenaBoxReceive",
    MonthCardBuyReceive = "MonthCardBuyReceive", ChessCardBuyReceive = "ChessCardBuyReceive",
    MonthCardExchangeConsume = "MonthCardExchangeConsume", MonthCardExchangeReceive = "MonthCardExchangeReceive",
    MonthCardRewardDay = "MonthCardRewardDay", PatrolReward = "PatrolReward", PatrolConsume = "PatrolConsume",
    MainLevelPatrolConsumeTicket = "MainLevelPatrolConsumeTicket", MainBoxReceive = "MainBoxReceive",
    DiamondBuyTicket = "DiamondBuyTicket", AdBuyTicket = "AdBuyTicket", SeasonSettlement = "SeasonSettlement";
}   // namespace NewResChangeReason

namespace ResChangeReason {
// A second list of reasons, apart from NewResChangeReason. Here each text equals its name. No text
// occurs in both lists, so a reported reason shows which list it came from, and a new entry should
// keep it that way. Some come close: "PotatoGift" here and "PotatoGiftReceive" there, or
// "ShopBoxPetNormal" here and "ShopBox_Pet" there. A search by the start of a text can therefore
// mix the two lists, while a comparison of the whole text does not.
inline constexpr std::string_view FightMain = "FightMain", FightDay = "FightDay", FightMainClean = "FightMainClean",
                                  FightMainBox = "FightMainBox", FightDayBox = "FightDayBox", FightPast = "FightPast",
                                  ShopDay = "ShopDay", ShopBoxPetNormal = "ShopBoxPetNormal",
                                  ShopBoxPetS = "ShopBoxPetS", ShopBoxEquipNormal = "ShopBoxEquipNormal",
                                  ShopBoxEquipHigh = "ShopBoxEquipHigh", ShopBoxEquipTen = "ShopBoxEquipTen",
                                  ShopDiamond = "ShopDiamond", TaskMain = "TaskMain", TaskDay = "TaskDay",
                                  TaskWeek = "TaskWeek", ActiveTask7Day = "ActiveTask7Day",
                                  ActiveCheekIn = "ActiveCheekIn", ActiveCarnaval = "ActiveCarnaval",
                                  ActivePass = "ActivePass", RechargeFirst = "RechargeFirst",
                                  RechargePig = "RechargePig", RechargeMonthCardNormal = "RechargeMonthCardNormal",
                                  RechargeMonthCardHigh = "RechargeMonthCardHigh", RechargeFund = "RechargeFund",
                                  RechargeDay = "RechargeDay", RechargeCarnaval = "RechargeCarnaval",
                                  RechargePush = "RechargePush", PotatoGift = "PotatoGift", ArenaPass = "ArenaPass";
}   // namespace ResChangeReason

}   // namespace game::TAEvents
