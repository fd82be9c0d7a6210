/*
 * Holds the plain data that travels with the numbered events: a sender fills a struct, and the
 * EventId that names its type ties it to the event. Fields have defaults, so a sender that leaves
 * one out sends zero, false, null or an empty container. Several events may share one struct, as
 * gold and wood share ItemsFly, so a payload alone doesn't always identify its event.
 */
#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "framework/define/SystemDefine.h"

#include <string>
#include <vector>

// The payloads of the events in EventConfig.h.
namespace game {

// Only a pointer to it is kept here, so the definition isn't needed.
struct HeroData;

struct LoadingEvent {
    float Value = 0;
};

// The new count of gold, diamonds and the like.
struct ItemsFly {
    int Num = 0;
};

struct SystemFirstUnlock {
    std::string Name;
};

struct HeroUnLockEventMessage {
    int HeroCid = 0;
};

struct OnRankUpEventMsg {
    int BigRank = 0;
};

struct ResourceNotEnoughEventMessage {
    int ItemsId = 0;
};

struct HeroLevelUpEventMessage {
    // Not owned by the payload and null by default. It must stay valid while the event is handled,
    // and a handler that keeps the message needs to mind its lifetime.
    const game::HeroData* HeroData = nullptr;
};

struct LotteryEventMessage {
    int Type = 0, GuaranteeTimes = 0;
};

struct BondsSkillEvent {
    int Index = 0;
};

struct OnTaskDataRefresh {
    // The empty braces give the zero value, so set it explicitly.
    SubTaskType Type{};
};

struct OnTaskBuildUpgrade {
    int BuildingCID = 0, Lv = 0;
};

struct OnTaskBuildComplete {
    int BuildingCID = 0, BuildingType = 0;
};

struct OnTaskLevelFinish {
    int LevelID = 0, Layer = 0, IsWin = 0;
};

struct OnHeroUpgrade {
    int CampType = 0, Lv = 0, Times = 0;
};

// Items gained or spent; the numbers are positive either way.
struct OnTaskItemsChanged {
    // Entries may have a null Config, so a handler should be ready to go by the Id.
    std::vector<ItemsStruct> resList;
};

struct OnKillMonster {
    int Num = 0;
};

struct OnTecUpgrade {
    int Type = 0;
};

struct OnOpenTreasureBox {
    int BoxType = 0, OpenTimes = 0;
};

struct OnConsumeTicket {
    int TicketNum = 0;
};

struct OnCollect {
    int BuildingCid = 0;
};

struct OnBuildingStartUpgrade {
    int BuildingCid = 0, TargetLv = 0;
};

struct OnWearEquip {
    int Uid = 0;
    bool IsWear = false;
};

struct OnWearPet {
    bool IsWear = false;
};

struct OnFruitCompose {
    engine::OrderedMap<int, int> Result;
};

struct OnHeroCompose {
    engine::OrderedMap<int, int> Result;
};

struct OnPastWarsWin {
    int Chpater = 0, Level = 0;
};

struct OnRelicWin {
    int Layer = 0;
};

struct OnModEvent {
    int ModType = 0, EventType = 0;
};

struct OnRecharge {
    int Amount = 0;
};

struct PeriodTask {
    int PeriodType = 0;
};

struct OnBattleActivityUpdate {
    int ActivityType = 0;
};

struct OnTaskRoleUpgrade {
    int RoleId = 0, Level = 0;
};

struct OnTaskCommon {
    std::vector<std::string> StringList;
};

struct ETurnTo {
    int EventId = 0, NextTileID = 0;
};

struct EOpenEventView {
    int EventId = 0;
    RichOpenViewType OpenType{};
};

// Repeats the two fields of EOpenEventView and adds the index, so a handler can read the choice
// together with its context.
struct ESelectEvent {
    int EventId = 0;
    RichOpenViewType OpenType{};
    int Index = 0;
};

struct EOpenBuffView {
    std::vector<int> BuffsId;
    RichOpenViewType OpenType{};
};

// Relates to EOpenBuffView in the same way, with Index added to the list of buffs.
struct ESelectBuff {
    std::vector<int> BuffsId;
    RichOpenViewType OpenType{};
    int Index = 0;
};

struct EOpenRandomChooseView {
    RichOpenViewType OpenType{};
};

struct ERandomChooseResult {
    int Result = 0;
    RichOpenViewType OpenType{};
};

struct EGetBigRichActivity {
    engine::Vector3 StartPos;
    int Activity = 0;
};

}   // namespace game
