#pragma once

#include "engine/core/value/Enum.h"

namespace game {

// The features that open one after the other. A member's name is also the key of its row, of its push flag, of its red
// dot and of its button in the city.
ENUM(PlayerSystemUnlock, Task7Day, FirstRecharge, MonthCard, AdMonthCard, DailyGiftPack, PiggyBank, Fund, PotatoGift,
     Mail, CombatLog, Setting, Bag, CheckIn7, TaskDay, AFK, GiftPackPush, ServerLaunchCarnival, TaskWeek, Shop,
     FightBoss, FightPastChallenge, Power, FightDay, Chip, QuickReward, Equip, BattleActivity, RichGame, VirusHome,
     DeathChallenge, XEquipBox, CombatSpeed, PVP, DivineTree, ArenaSeasonPass, AutoChess, Leader)

}   // namespace game
