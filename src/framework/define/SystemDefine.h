#pragma once

#include "engine/core/value/Enum.h"

#include <string_view>

// Enumerations that several features share.
namespace game {

// The window that opens when a battle is over.
ENUM(OpenSimState, Default, TechWin, DailyChallenge, Trial, PastWars, Relic, BattleActivity, VirusHome, Hero, PVP,
     AutoChess)

// The seven collections of tasks.
ENUM(SubTaskType, MainTask, DailyTask, WeeklyTask, SevenDayTask, RichTempleTask, Carnival, SevenDayWelfare = 33)

// Whether a slot holds a hero or an item.
ENUM(MixType, Hero, Item)

ENUM(RichOpenViewType, Event, CombatSuccess, Buff)

// Where the city window shows the button of an activity.
ENUM(ActivePosition, None, Left, Right, RightTop, Up = 99)

// A button's badge or state.
ENUM(BtnState, HideRedPoint, ShowRedPonit, Lock, Hide, New)

// The sections of the shop, from the top.
ENUM(EShopModule, ChapterGift, Box, Key, Diamond, Gold, DailyShop, Chest)

// Whether a reward box was opened, can be opened, or is not yet earned.
ENUM(TaskBoxState, Opened = 1, Available, Deficiency)

// The kinds of things that can be merged.
namespace SynthesisType {
inline constexpr std::string_view Equip = "Equip", Pet = "Pet", Hero = "Hero";
}

}   // namespace game
