#pragma once

#include "engine/core/EventName.h"

// The events that the game's parts tell each other. Those with a number travel on ZaveDedi's EventMgr, with or without
// a record of EventPayloads.h; those with a name on its StrEventMgr.
//
// Numbers that others own and that must not be used again: -1 and -2 (windows), 1001 to 1003 (battle), 99999 (exit).
namespace game::EventConfig {

enum Loading { LoadingEnd = 50 };

enum Guide { StartGuide = 101, CompleteGuide };

enum Language { ChangeEvent = 201 };

enum SimGameInput {
    ScaleEvent = 301,
    MoveEvent,
    LongPressEvent,
    DownEvent,
    UpEvent,
    DoubleClickEvent,
    MoveUpInertance,
    MultFingers
};

enum InputHandler { ChangeStateEvent = 401, AppFocusOn };

enum SimGame {
    CityLvUp = 501,
    EXPChange,
    WareHouseItemChange,
    OnTaskDataChanged,
    BattleActivityUpdate,
    RichActivityGet
};

enum Resource {
    OnResourceChange = 701,
    OnGoldChange,
    OnDiamondChange,
    OnTicketChange,
    OnArenaTicketChange,
    OnWoodChange,
    OnFoodChange,
    OnStoneChange,
    OnSelectPropChange
};

// What counts for tasks.
enum Task {
    OnTaskBuildUpgrade = 901,
    OnTaskBuildComplete,
    OnTaskLevelFinish,
    OnPartUpgrade,
    OnTaskGetItem,
    OnPowerUpgrade,
    OnTaskRedPointEvent,
    OnTaskChallenge,
    OnProsperityUpgrade,
    OnBuyShopGoods = 910,
    OnOpenTreasureBox,
    OnMapUnlock,
    OnResCost,
    OnKillMonster,
    OnLogin,
    OnConsumeTicket,
    OnWatchAdvertisement,
    OnRoleUpgrade,
    OnCollect,
    OnWearEquip = 920,
    OnBuildingStartUpgrade,
    OnReceiveLevelReward,
    OnDailyChallenge,
    OnWearChip,
    OnSyntheticChip,
    OnQuickReward,
    OnWearPet,
    OnSyntheticPet,
    OnPetIntoBattle,
    OnPetUpgrade = 930,
    OnTrialTowerWin,
    OnPastWarsWin,
    OnRelicWin,
    OnModEvent,
    OnRecharge,
    OnPatrol,
    OnFruitChange,
    OnFruitCompose,
    OnHeroCompose,
    OnHeroCombine = 940,
    OnDevilsChallenge,
    OnDevilsSettle
};

enum BuildingChange { Upgrade = 1401 };

enum PiggyBank { Check = 1501 };

enum TimesEvent { DailyChange = 1601 };

enum Combat { BagStartDrag = 1801, BagEndDrag, BondsSkillPlayerRelease, BondsSkillOpponentRelease };

enum SystemUnlock { SystemUnlockFirst = 1901 };

enum TalentSystem { CityViewRedPoint = 2001 };

enum GiftPackPushEvent {
    OnRankUp = 2101,
    OnCombatFail,
    OnResourceNotEnough,
    OnHeroLevelUp,
    OnLottery,
    OnHeroGet,
    OnHeroUnlock
};

// By name. Arguments: the kind of trigger and a number that depends on it; the story point that ended.
namespace StoryTriggerEvent {
inline constexpr engine::EventName StoryTrigger = "StoryTrigger";
inline constexpr engine::EventName StoryEnd = "StoryEnd";

enum StoryTriggerType {
    GUIDESTEP = 1,
    TASKSTEPBEGIN,
    TASKSTEPEND,
    BATTLELVBEGIN,
    BATTLELVEND,
    BUILDINGBEGIN,
    BUILDINGDONE,
    BUILDINGUPGRADE
};
}   // namespace StoryTriggerEvent

// A turn of a battle ended, or the player showed a feeling.
inline constexpr engine::EventName BattleEmoji = "BattleEmoji";
// The board of a battle is complete.
inline constexpr engine::EventName AllHerosIsLoaded = "AllHerosIsLoaded";

}   // namespace game::EventConfig

// The events of the framework itself.
namespace game::ZKLiteEventConfig {

// An UIEventMsg each.
enum UIEvent { OpenWindow = -1, CloseWindow = -2 };

// The argument is the scene.
namespace Scene {
inline constexpr engine::EventName EnterScene = "MainEvent_Scene_EnterScene";
inline constexpr engine::EventName ExitScene = "MainEvent_Scene_ExitScene";
}   // namespace Scene

namespace Time {
inline constexpr engine::EventName DailyChange = "MainEvent_Time_DailyChange";
}

}   // namespace game::ZKLiteEventConfig

namespace game {

// The game is asked to end; with an ExitAppEvent when the server wants it.
enum ExitApplication { MsgID = 99999 };

}   // namespace game
