#pragma once

#include "engine/math/Vector.h"

#include <string_view>

// Fixed rules of the game; some belong to features that it lacks. What gets balanced is in content/tables/Global.csv.
namespace game::GameConfig {

// Fixed-point scales: per hundred and per ten thousand.
inline constexpr int PERCENT_B = 100, PERCENT_W = 10000;

struct ItemCount {
    int Id, Count;
};

// A new player's items.
inline constexpr ItemCount WarehouseInitRes[] = {{100001, 2500}, {100002, 0}, {100003, 0}, {100131, 1}, {100306, 5}};

// The speed button's label, and its time scale.
struct Speed {
    float Shown, TimeScale;
};
inline constexpr Speed CombatSpeed[] = {{1, 1.2f}, {2, 1.8f}};

namespace SceneConfig {
inline constexpr std::string_view SimSceneName = "City", CombatSceneName = "XGame";
}   // namespace SceneConfig

// Names of font assets.
namespace LanguageFont {
inline constexpr std::string_view Default = "Font_Default", Engling = "Font_English", Chinese = "Font_Chinese",
                                  Turkish = "Font_Default", Indonesian = "Font_Indonesian", Thai = "Font_Thai",
                                  Vietnamese = "Font_Vietnamese", Portuguese = "Font_Portuguese";
}   // namespace LanguageFont

// Which ids are items, heroes and chests.
namespace IdArea {
inline constexpr int ItemsMin = 100000, ItemsMax = 199999, HeroMin = 500000, HeroMax = 799999,
                     TreasureChestMin = 1000000, TreasureChestMax = 9999999;
}   // namespace IdArea

namespace ItemId {
inline constexpr int Gold = 100001, Diamond = 100002, Ticket = 100003, Exp = 100004, DailyActivity = 100005,
                     WeeklyActivity = 100006, SevenDayActivity = 100007, ArenaTicket = 100008, Wood = 100100,
                     Food = 100101, Stone = 100102, Gene = 100127, HouseDrawings = 100133, CarnivalItems = 103001,
                     RichActivity = 103101, RichDice = 103102, RichMiracleDice = 103103, VipWeekCard = 103302,
                     VipMonthCard = 103303, VipSeasonCard = 103304, VipForeverCard = 103305, ActivityExp = 104002,
                     CombatCoin = 109999;

constexpr bool IsMonthCard(int id) { return id >= VipWeekCard && id <= VipForeverCard; }
}   // namespace ItemId

// ItemsCfg::Type.
namespace ResourceType {
inline constexpr int Other = 0, Currency = 1, Production = 2, EquipCompose = 3, EquipUpgrade = 4, BuildingItem = 5,
                     BoxKey = 6, HeroCompose = 7, HeroUpgrade = 8, HeroCard = 9, HeroChip = 10, RandomDrop = 100,
                     ChipBox = 101, SelectDrop = 201;
}   // namespace ResourceType

// Zoom of the city camera, and its bounds at the smallest and at the largest size.
namespace CityScene2 {
inline constexpr float MinSize = 4, MaxSize = 9, DefaultSize = 6, SpeedCoeffient = 0.1f;

struct Bound {
    float Top, Bottom, Left, Right;
};
inline constexpr Bound MinSizeBound = {15.36f, -15.51f, -28.97f, 31.01f};
inline constexpr Bound MaxSizeBound = {10.36f, -7.5f, -10.45f, 28.17f};
}   // namespace CityScene2

// Tiles of the relic map, and the lowest and highest position of its camera.
namespace Relic {
inline constexpr float BaseTileSize = 0.9f, EventTileSize = 0.3f;
inline constexpr float CameraYRange[] = {0.2f, 4.5f};
}   // namespace Relic

// The rewards of videos, and their daily limits.
namespace Ads {
inline constexpr int FreeDimondTimes = 1, AdDiamondTimes = 2, FreeGoldTimes = 1, AdGoldTimes = 3, AdTicketTimes = 3,
                     AdDiamondRewarded = 30, AdDiamondCombatCoin = 30, AdGoldRewarded = 5000, AdTicket = 5,
                     DiamondTicket = 15, AdNormalBox = 1, AdSuperiorBox = 1, AdPetBox = 1, TrialSweepAdTimes = 1,
                     DiamondBuyTicketTimes = 3, AFKADTimes = 1;
}   // namespace Ads

// The grants of the developer's buttons.
namespace GMcode {
inline constexpr int AddedDiamondNum = 100000, AddedGoldNum = 1000000;
inline constexpr ItemCount ResList[] = {
    {100003, 3000}, {100008, 1},    {100101, 20000}, {100102, 20000}, {100103, 2000}, {100104, 2000},
    {100105, 2000}, {100106, 2000}, {100107, 2000},  {100108, 2000},  {100127, 100},  {102101, 100},
    {102102, 100},  {102103, 100},  {102104, 100},   {102105, 100},   {102106, 100},  {100129, 10},
    {100130, 10},   {100131, 10},   {105101, 1},     {105102, 1},     {105103, 1},    {100133, 1000}};
}   // namespace GMcode

// Times in seconds.
namespace TaskConfig {
inline constexpr float ArrowTime = 3;
inline constexpr int MinLv = 1, MaxLv = 500, ChapterLv = 2;
inline constexpr float NoOpsTime = 5, ClickInterval = 0.6f, ReceiveAnim = 0.2f, UpAnim = 0.2f, ResizeAnim = 0.1f;
}   // namespace TaskConfig

// Unused: tickets don't come back with time.
namespace Level {
inline constexpr int RefreshTime = 1200, TicketLimit = 30;
}   // namespace Level

namespace Community {
inline constexpr int FacebookAward = 300, FeedbackAward = 200;
}   // namespace Community

// Rewards burst apart and fly to their target: Delay and FlayInterval in ms, times in seconds.
namespace AddResAnim {
inline constexpr float Radius = 2, Fluctuation = 0.5f, Interval = 1;
inline constexpr int Delay = 200;
inline constexpr float FlyTime = 1, FlayInterval = 50;
inline constexpr engine::Vector2 IconSize = {70, 70};
}   // namespace AddResAnim

// The potato hero's part in the first levels.
namespace PotatoStory {
inline constexpr int PotatoPlotLevel = 2, PotatoHeroCID = 511999, StoryId1 = 10001, StoryId2 = 20001, StoryId3 = 30001,
                     StoryId4 = 60001, StoryId5 = 50001, PreWave = 3, LeastCount = 2, SkillRate = 12000,
                     StoryPotatoSkill = 10020, StoryPotatoEffectId = 8, StoryPotatoBornEffectId = 54,
                     StoryLastBossBloodHp = 200;
}   // namespace PotatoStory

namespace PVPConfig {
inline constexpr int PVPCommonLevelId = 1001;
}   // namespace PVPConfig

// Steps and ids of the tutorial; Delay in seconds.
namespace Guide {
inline constexpr int Guide100 = 100, Guide103 = 103, Guide108 = 108, Guide109 = 109, Guide110 = 110, Guide120 = 120,
                     Guide130 = 130, Guide131 = 131, Guide141 = 141, SimStart_10001 = 10001, ShopGuideId = 20001,
                     CrewGuideId = 20006, AfterCrewGuideId = 20014, RankGuideId = 30001, SeasonGuideId = 40001,
                     LeaderGuideId = 50001, LeaderGuideEndId = 50002, BossGuideId = 60001;
inline constexpr float Delay = 0.7f;
inline constexpr int SummonHeroId = 502001, ShopHeroId = 506001, HeroReplaceId = 505001, HeroMixId = 503001,
                     GuideBoxRewardId = 1007001;

// Cells of the board that the tutorial points at.
inline constexpr int GuideBlocks[] = {200, 0, 1, -199};

// The hero bag's offers in its first rolls. Types are those of the bag.
struct BagOffer {
    int Type, Id, Star = 1;
};
inline constexpr int Purse = 1, Cell = 2, Hero = 10;
inline constexpr BagOffer RefreshRole[][3] = {{{Hero, 506001}, {Hero, 501001}, {Hero, 502001}},
                                              {{Hero, 506001}, {Hero, 507001}, {Purse, 101}},
                                              {{Cell, 203}, {Hero, 506001}, {Purse, 101}},
                                              {{Hero, 501001}, {Hero, 506001}, {Purse, 101}}};
}   // namespace Guide

// The flash of a hit entity; time in seconds.
namespace Combat {
inline constexpr float flashTime = 0.2f, flashAlpha = 1, flashPower = 2;
}   // namespace Combat

namespace Skill {
inline constexpr int NeedUseLastSkillWhenDead = 9005040;
}   // namespace Skill

namespace TrialTower {
inline constexpr int SkillRandomTimes = 18, FixedTopSkillCount = 2, TopSkillCostTimes = 6, NormalBallCount = 15,
                     ChallengeTimes = 2, TicketCost = 5, SweepCost = 10, ExtraTimes = 1, ExtraCost = 100,
                     LeastSweepLayer = 1, SweepTimes = 2, PerfectPassLayer = 8, NormalPassLayer = 15;
inline constexpr std::string_view CombatBg = "img_bg_01";
inline constexpr int SkillResetTimes[] = {30, 1, 50, 1};
inline constexpr int BoxIds[] = {102036, 102037, 102038, 102039, 102040};
}   // namespace TrialTower

namespace DailyChallengeConfig {
inline constexpr int TicketCost = 5, FreeDailyChallengTimes = 2, ExtraDailyChallengTimes = 1, ExtraCostId = 100002,
                     ExtraCostCount = 100, RewardAddLayer = 5, RewardAddNum = 0;
inline constexpr int FirstBuffList[] = {400108, 400201, 400204, 400207};
}   // namespace DailyChallengeConfig

namespace HeroShow {
inline constexpr float Scales[] = {1, 0.9f, 0.8f};   // a cell of the board shows its hero at the first one
}   // namespace HeroShow

namespace Purchase {
inline constexpr std::string_view CurrencySymbol = "$";
inline constexpr int MonthCardBaseId = 2, MonthCardHighId = 3, FundBaseMoneyId = 4, FundPremiumMoneyId = 5,
                     SeasonPassBaseId = 15, SeasonPassHighId = 16, ArenaSeasonPassBaseId = 12001,
                     ArenaSeasonPassLvId = 12002;

namespace Type {
inline constexpr int FirstRecharge = 1, MonthCard = 2, Fund = 3, PigBank = 4, Shop = 5, ActiveSeasonPass = 6,
                     PushGiftPack = 7, DailyGift = 9, CarnivalGift = 10, EndlessGift = 11, PotatoGift = 12,
                     ChapterAchievement = 13, ArenaSeasonPass = 15, ADMonthCard = 16, ChessCard = 17,
                     ShopDailyGift = 18;
}   // namespace Type
}   // namespace Purchase

// Days and hours.
namespace BattleActivity {
inline constexpr int PeriodDuration = 14, HideHour = 24;
inline constexpr std::string_view RelicMapPrefix = "Relic", RelicSupplyEffect = "UpgradeEft";
}   // namespace BattleActivity

namespace PiggyBank {
inline constexpr int ConsumeDiamonds = 2000;
}   // namespace PiggyBank

// The gift to players of an earlier version.
namespace OldUser {
inline constexpr int RewardDropId = 10109;
inline constexpr std::string_view AnnouncementLanguageKey = "Notice_text", AnnouncementTitle = "Notice_title",
                                  AnnouncementBtnCaption = "Notice_obtain", Announcement = "Notice_tips";
inline constexpr int AnnouncementDalyTime = 1000;
}   // namespace OldUser

// Times in seconds.
namespace Turntable {
inline constexpr int TurnStartFlashNum = 5;
inline constexpr float TurnStartFlashShowTime = 0.12f, TurnStartFlashHideTime = 0.12f;
inline constexpr int TurnStartRotateNum = 1;
inline constexpr float TurnStartMoveTime = 0.005f, TurnStartStayTime = 0.05f;
inline constexpr int IdleTurnFlashNum = 1;
inline constexpr float SelectingMoveTime = 0.005f, SelectingStayTime = 0.08f, SelectedStayTime = 0.5f;
inline constexpr int SelectedIdleNum = 1;
inline constexpr float FlyTime = 0.5f, FlyTimeDur = 0.1f, TurnResultIntervalTime = 0.3f, TurnResultShowTime = 0.3f;
}   // namespace Turntable

// Days.
namespace ActivitySwitch {
inline constexpr int CarnivalDuration = 30, CarnivalTaskDuration = 27, RelicDuration = 30;
}   // namespace ActivitySwitch

namespace SeasonPass {
inline constexpr int SeasonDays = 28, BuyExpPrice = 100, DailyTaskExp = 10, WeeklyTaskExp = 20;
}   // namespace SeasonPass

namespace VirusHome {
inline constexpr int ChallengeTimesMax = 2;
}   // namespace VirusHome

namespace PlayerConfig {
inline constexpr int NameMaxLength = 12, ChangeNameDiamond = 100, ReStartTime = 300;
}   // namespace PlayerConfig

namespace SkillDmgIncConfig {
inline constexpr int IncValue = 1000;
}   // namespace SkillDmgIncConfig

}   // namespace game::GameConfig
