/*
 * Gives events constants whose types fix the payload, so that senders and handlers agree at
 * compile time, while the number or name identifies the event at run time. EventId<> means that
 * there is no payload. Groups that are inline namespaces let code write EventConfig::OnLogin
 * without the group, so a name must be unique among them. StoryTriggerEvent, Scene and Time aren't
 * inline, and their names need the group. Numbers are laid out in blocks by group, such as 701 to
 * 709 for Resource.
 */
#pragma once

#include "engine/core/event/EventName.h"
#include "engine/core/event/IntBus.h"
#include "framework/event/EventPayloads.h"

namespace game {
// These payloads are defined next to their senders.
struct DownEvent;
// A declaration is enough here, since the constants only name the type. Code that builds or reads
// the payload needs the full definition.
struct ExitAppEvent;
struct MoveEvent;
struct MoveUpInertance;
struct ScaleEvent;
// Shared by OpenWindow and CloseWindow, so the event tells which one is meant, not the type.
struct UIEventMsg;
struct UpEvent;
}   // namespace game

// The game's events. Numbered ones are sent on ZaveDedi::EventMgr() with the payload that their type names, see
// EventPayloads.h. Named ones are sent on ZaveDedi::StrEventMgr().
//
// Don't reuse these numbers: -1 and -2 (windows), 1001 to 1003 (battle), 99999 (exit).
namespace game::EventConfig {

inline namespace Loading {
inline constexpr engine::EventId<> LoadingEnd{50};
}   // namespace Loading

inline namespace Guide {
inline constexpr engine::EventId<> StartGuide{101};
inline constexpr engine::EventId<> CompleteGuide{102};
}   // namespace Guide

inline namespace Language {
// Reached as EventConfig::ChangeEvent, with no hint of language in the name. ChangeStateEvent is a
// different event.
inline constexpr engine::EventId<> ChangeEvent{201};
}   // namespace Language

inline namespace SimGameInput {
// The game:: prefix picks the payload struct. Once the constant of the same name is declared, the
// plain name means the constant inside this namespace.
inline constexpr engine::EventId<game::ScaleEvent> ScaleEvent{301};
inline constexpr engine::EventId<game::MoveEvent> MoveEvent{302};
// Has the same payload type as DownEvent, so the type can't tell the two apart, only the event
// can.
inline constexpr engine::EventId<game::DownEvent> LongPressEvent{303};
inline constexpr engine::EventId<game::DownEvent> DownEvent{304};
inline constexpr engine::EventId<game::UpEvent> UpEvent{305};
inline constexpr engine::EventId<> DoubleClickEvent{306};
inline constexpr engine::EventId<game::MoveUpInertance> MoveUpInertance{307};
inline constexpr engine::EventId<> MultFingers{308};
}   // namespace SimGameInput

inline namespace InputHandler {
inline constexpr engine::EventId<> ChangeStateEvent{401};
inline constexpr engine::EventId<> AppFocusOn{402};
}   // namespace InputHandler

inline namespace SimGame {
inline constexpr engine::EventId<> CityLvUp{501};
inline constexpr engine::EventId<> EXPChange{502};
inline constexpr engine::EventId<> WareHouseItemChange{503};
// The payload's Type names the collection of tasks, so a listener can skip the others.
inline constexpr engine::EventId<OnTaskDataRefresh> OnTaskDataChanged{504};
inline constexpr engine::EventId<> BattleActivityUpdate{505};
inline constexpr engine::EventId<> RichActivityGet{506};
}   // namespace SimGame

inline namespace Resource {
inline constexpr engine::EventId<> OnResourceChange{701};
// The payload holds the new count, not the difference: going from 100 to 150 sends a Num of 150.
inline constexpr engine::EventId<ItemsFly> OnGoldChange{702};
inline constexpr engine::EventId<ItemsFly> OnDiamondChange{703};
inline constexpr engine::EventId<ItemsFly> OnTicketChange{704};
// Has no payload, unlike OnTicketChange, so a listener has to get the count elsewhere.
inline constexpr engine::EventId<> OnArenaTicketChange{705};
inline constexpr engine::EventId<ItemsFly> OnWoodChange{706};
inline constexpr engine::EventId<ItemsFly> OnFoodChange{707};
inline constexpr engine::EventId<ItemsFly> OnStoneChange{708};
inline constexpr engine::EventId<> OnSelectPropChange{709};
}   // namespace Resource

// Events that count for tasks.
inline namespace Task {
inline constexpr engine::EventId<game::OnTaskBuildUpgrade> OnTaskBuildUpgrade{901};
inline constexpr engine::EventId<game::OnTaskBuildComplete> OnTaskBuildComplete{902};
inline constexpr engine::EventId<game::OnTaskLevelFinish> OnTaskLevelFinish{903};
// The payload type is OnHeroUpgrade, although the event is named after a part.
inline constexpr engine::EventId<OnHeroUpgrade> OnPartUpgrade{904};
// Shares its payload type with OnResCost. As the numbers are positive in both, gaining 5 and
// spending 5 differ only in the event.
inline constexpr engine::EventId<OnTaskItemsChanged> OnTaskGetItem{905};
inline constexpr engine::EventId<> OnPowerUpgrade{906};
inline constexpr engine::EventId<> OnTaskRedPointEvent{907};
inline constexpr engine::EventId<> OnTaskChallenge{908};
inline constexpr engine::EventId<> OnProsperityUpgrade{909};
inline constexpr engine::EventId<> OnBuyShopGoods{910};
inline constexpr engine::EventId<game::OnOpenTreasureBox> OnOpenTreasureBox{911};
inline constexpr engine::EventId<> OnMapUnlock{912};
inline constexpr engine::EventId<OnTaskItemsChanged> OnResCost{913};
inline constexpr engine::EventId<game::OnKillMonster> OnKillMonster{914};
inline constexpr engine::EventId<> OnLogin{915};
inline constexpr engine::EventId<game::OnConsumeTicket> OnConsumeTicket{916};
inline constexpr engine::EventId<> OnWatchAdvertisement{917};
// Carries the role and the level as numbers, whereas OnHeroLevelUp passes a pointer to the hero's
// data.
inline constexpr engine::EventId<OnTaskRoleUpgrade> OnRoleUpgrade{918};
inline constexpr engine::EventId<game::OnCollect> OnCollect{919};
inline constexpr engine::EventId<game::OnWearEquip> OnWearEquip{920};
inline constexpr engine::EventId<game::OnBuildingStartUpgrade> OnBuildingStartUpgrade{921};
inline constexpr engine::EventId<> OnReceiveLevelReward{922};
inline constexpr engine::EventId<> OnDailyChallenge{923};
inline constexpr engine::EventId<> OnWearChip{924};
inline constexpr engine::EventId<> OnSyntheticChip{925};
inline constexpr engine::EventId<> OnQuickReward{926};
inline constexpr engine::EventId<game::OnWearPet> OnWearPet{927};
inline constexpr engine::EventId<> OnSyntheticPet{928};
inline constexpr engine::EventId<> OnPetIntoBattle{929};
inline constexpr engine::EventId<> OnPetUpgrade{930};
inline constexpr engine::EventId<> OnTrialTowerWin{931};
inline constexpr engine::EventId<game::OnPastWarsWin> OnPastWarsWin{932};
inline constexpr engine::EventId<game::OnRelicWin> OnRelicWin{933};
inline constexpr engine::EventId<game::OnModEvent> OnModEvent{934};
inline constexpr engine::EventId<game::OnRecharge> OnRecharge{935};
inline constexpr engine::EventId<> OnPatrol{936};
inline constexpr engine::EventId<> OnFruitChange{937};
inline constexpr engine::EventId<game::OnFruitCompose> OnFruitCompose{938};
inline constexpr engine::EventId<game::OnHeroCompose> OnHeroCompose{939};
inline constexpr engine::EventId<> OnHeroCombine{940};
inline constexpr engine::EventId<> OnDevilsChallenge{941};
// The block can go on from 943, but must stop before 1001, which the battle uses.
inline constexpr engine::EventId<> OnDevilsSettle{942};
}   // namespace Task

inline namespace BuildingChange {
// Visible as EventConfig::Upgrade. A second inline group with an Upgrade would make that name
// ambiguous.
inline constexpr engine::EventId<> Upgrade{1401};
}   // namespace BuildingChange

inline namespace PiggyBank {
inline constexpr engine::EventId<> Check{1501};
}   // namespace PiggyBank

inline namespace TimesEvent {
// Separate from ZKLiteEventConfig::Time::DailyChange, which goes by name on the other bus.
// Listening to one doesn't subscribe to the other.
inline constexpr engine::EventId<> DailyChange{1601};
}   // namespace TimesEvent

inline namespace Combat {
inline constexpr engine::EventId<> BagStartDrag{1801};
inline constexpr engine::EventId<> BagEndDrag{1802};
// The payload holds just an index, so the side is told by the choice between this event and the
// next.
inline constexpr engine::EventId<BondsSkillEvent> BondsSkillPlayerRelease{1803};
inline constexpr engine::EventId<BondsSkillEvent> BondsSkillOpponentRelease{1804};
}   // namespace Combat

inline namespace SystemUnlock {
inline constexpr engine::EventId<SystemFirstUnlock> SystemUnlockFirst{1901};
}   // namespace SystemUnlock

inline namespace TalentSystem {
inline constexpr engine::EventId<> CityViewRedPoint{2001};
}   // namespace TalentSystem

inline namespace GiftPackPushEvent {
inline constexpr engine::EventId<OnRankUpEventMsg> OnRankUp{2101};
inline constexpr engine::EventId<> OnCombatFail{2102};
inline constexpr engine::EventId<ResourceNotEnoughEventMessage> OnResourceNotEnough{2103};
inline constexpr engine::EventId<HeroLevelUpEventMessage> OnHeroLevelUp{2104};
inline constexpr engine::EventId<LotteryEventMessage> OnLottery{2105};
// Doesn't say which hero it was, while OnHeroUnlock carries a HeroCid.
inline constexpr engine::EventId<> OnHeroGet{2106};
inline constexpr engine::EventId<HeroUnLockEventMessage> OnHeroUnlock{2107};
}   // namespace GiftPackPushEvent

// By name. Arguments: the kind of trigger and a number that depends on it; the story point that ended.
namespace StoryTriggerEvent {
// The constant's type says nothing about the arguments, so sender and listener must keep to the
// order above by themselves.
inline constexpr engine::EventName StoryTrigger = "StoryTrigger";
inline constexpr engine::EventName StoryEnd = "StoryEnd";

// The values run on from 1, so BUILDINGUPGRADE is 8 and 0 matches no kind. A kind inserted in the
// middle would shift the later ones, so add new ones at the end.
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

}   // namespace game::EventConfig

// The events of the framework itself.
namespace game::ZKLiteEventConfig {

inline namespace UIEvent {
// Negative numbers can't collide with the positive ones of EventConfig.
inline constexpr engine::EventId<UIEventMsg> OpenWindow{-1};
inline constexpr engine::EventId<UIEventMsg> CloseWindow{-2};
}   // namespace UIEvent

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

// Requests to quit the game.
namespace ExitApplication {
// Lies far above the numbered blocks, and is written with its namespace, as
// ExitApplication::MsgID.
inline constexpr engine::EventId<ExitAppEvent> MsgID{99999};
}   // namespace ExitApplication

}   // namespace game
