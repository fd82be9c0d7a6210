#include "ui_common/unlock/SystemUnlockManager.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/FuncPushData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/TableManager.h"
#include "tables/SystemUnlockCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/SimTools.h"

#include <fmt/format.h>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

// The kinds of condition in the table.
enum Condition { Always = 0, MainLevelPassed = 1, Never = 2, PlayerLevel = 3, Trophies = 4 };

std::string_view HintKey(int type) {
    switch (type) {
        case MainLevelPassed:
            return "PASSMAIN_UNLOCK_SYSTEM";
        case Never:
            return "EXPAND_NEED_NOENOUGH_TIPS";
        case PlayerLevel:
            return "PROSPERITY_UNLOCK_SYSTEM";
        case Trophies:
            return "TROPHY_UNLOCK_SYSTEM";
        default:
            return {};
    }
}

std::string Hint(const SystemUnlockStruct& unlock) {
    const LanguageManager& language = LanguageManager::Ins();
    if (HintKey(unlock.Type).empty()) return {};
    const std::string text = language.GetString(HintKey(unlock.Type));
    if (unlock.Type == MainLevelPassed) {
        const auto place = SimTools::GetBoxChapterLevel(unlock.UnlockLv);
        return engine::Format(text, place.Chapter, place.Level);
    }
    if (unlock.Type == Never && unlock.NameKey.empty()) return language.GetString("SYSTEM_NOT_AVAILABLE");
    if (unlock.Type == Never) return engine::Format(text, language.GetString(unlock.NameKey));
    return engine::Format(text, unlock.UnlockLv);
}

}   // namespace

SystemUnlockManager::SystemUnlockManager() = default;
SystemUnlockManager::~SystemUnlockManager() = default;

const engine::OrderedMap<PlayerSystemUnlock, const SystemUnlockCfg*>& SystemUnlockManager::AllSystemUnlockCfgDict() {
    if (!_allSystemUnlockCfgDict.empty()) return _allSystemUnlockCfgDict;
    for (const SystemUnlockCfg& row : TableManager::Ins().GetTable<SystemUnlockCfg>()) {
        const auto system = engine::ParseEnum<PlayerSystemUnlock>(row.SystemUnlock);
        if (!system)
            Log(LogLevel::Error, "SystemUnlockCfg: there is no feature ", row.SystemUnlock);
        else if (!_allSystemUnlockCfgDict.Add(*system, &row))
            Log(LogLevel::Error, "SystemUnlockCfg表功能", row.SystemUnlock, "重复");
    }
    return _allSystemUnlockCfgDict;
}

const SystemUnlockCfg* SystemUnlockManager::FindRow(PlayerSystemUnlock system) {
    return AllSystemUnlockCfgDict().Get(system);
}

const SystemUnlockCfg* SystemUnlockManager::FindRowOrLog(PlayerSystemUnlock system) {
    const SystemUnlockCfg* row = FindRow(system);
    if (!row) Log(LogLevel::Error, system, "功能不在SystemUnlock表中，请检查");
    return row;
}

bool SystemUnlockManager::CheckUnlockCondition(int type, int pram, SystemUnlockStruct* unlockTag) {
    const bool counts = type == MainLevelPassed || type == PlayerLevel || type == Trophies;
    if (unlockTag) *unlockTag = {.Type = type, .UnlockLv = counts ? pram : 0};
    switch (type) {
        case Always:
            return true;
        case MainLevelPassed:
            return GetData<LevelData>().CurrentLevel > pram;
        case PlayerLevel:
            return GetData<PlayerDB>().Lv >= pram;
        case Trophies:
            return GetData<PlayerDB>().MaxCupNum >= pram;
        default:
            return false;
    }
}

bool SystemUnlockManager::CheckSystemUnlockCondition(PlayerSystemUnlock system, SystemUnlockStruct* unlockTag) {
    if (unlockTag) *unlockTag = {};
    const SystemUnlockCfg* row = FindRowOrLog(system);
    return row && CheckUnlockCondition(row->Type1, row->Pram1, unlockTag) &&
           CheckUnlockCondition(row->Type2, row->Pram2, unlockTag);
}

bool SystemUnlockManager::CheckSystemUnlock(PlayerSystemUnlock system, SystemUnlockStruct* unlockTag) {
    if (!CheckSystemUnlockCondition(system, unlockTag)) return false;
    const SystemUnlockCfg& row = *FindRow(system);
    if (!HasNotice(row)) return true;
    if (!GetData<FuncPushData>().PushFlag->Find(FuncPushData::KeyOf(engine::NameOf(system)))) return false;
    PlayerDB& player = GetData<PlayerDB>();
    if (!player.SystemUnlockFlag->Find(row.ID)) player.SystemUnlockFlag.Edit().Set(row.ID, true);
    return true;
}

bool SystemUnlockManager::CheckOrTell(PlayerSystemUnlock system) {
    SystemUnlockStruct missing;
    if (CheckSystemUnlock(system, &missing)) return true;
    // A level gained in the city has its notice only at the next return from a battle.
    if (FindRow(system) && CheckSystemUnlockCondition(system))
        SimTools::ShowStringTipHud("SYSTEM_OPENS_AFTER_BATTLE");
    else
        SystemUnlockHud(missing, true, true);
    return false;
}

bool SystemUnlockManager::HasNotice(const SystemUnlockCfg& row) {
    return row.IsPopView == 1 && CommonConfig::Ins().HasIntroductions;
}

bool SystemUnlockManager::CheckSystemCanShow(PlayerSystemUnlock system) {
    if (CheckSystemUnlock(system)) return true;
    const SystemUnlockCfg* row = FindRow(system);
    return row && row->ShowLockType != Always && CheckUnlockCondition(row->ShowLockType, row->ShowLockPram);
}

std::string SystemUnlockManager::SystemUnlockHud(const SystemUnlockStruct& unlock, bool isShowHud,
                                                 bool showSystemName) {
    std::string text = Hint(unlock);
    if (showSystemName && !unlock.SystemName.empty())
        text += fmt::format(" [color=#FFF600]{}[/color]", LanguageManager::Ins().GetString(unlock.SystemName));
    if (isShowHud && unlock.Type != Always)
        SimTools::ShowStringTipHud(Tip{.Content = text, .LanguageId = std::string(HintKey(unlock.Type))});
    return text;
}

std::string SystemUnlockManager::GetSystemUnlockIcon(PlayerSystemUnlock system) {
    if (const SystemUnlockCfg* row = FindRow(system)) return std::string(row->Icon);
    Log(LogLevel::Error, system, "未配置在SystemUnlock表中");
    return {};
}

std::string SystemUnlockManager::GetSystemName(PlayerSystemUnlock system) {
    const SystemUnlockCfg* row = FindRow(system);
    return row ? LanguageManager::Ins().GetString(row->SystemName) : std::string();
}

void SystemUnlockManager::OnSystemUnlock(PlayerSystemUnlock system) {
    const SystemUnlockCfg* row = FindRowOrLog(system);
    if (!row) return;
    GetData<PlayerDB>().SystemUnlockFlag.Edit().Set(row->ID, true);
    const std::string name(row->SystemUnlock);
    ZaveDedi::EventMgr().Send(EventConfig::SystemUnlock::SystemUnlockFirst, SystemFirstUnlock{name});
    Analytics::Track(TAEvents::SystemUnlock, TAParams::SystemUnlock{name});
}

void SystemUnlockManager::RefreshUnPopFuncUnlockState() {
    for (const auto& [system, row] : AllSystemUnlockCfgDict()) {
        const bool isKnown = GetData<PlayerDB>().SystemUnlockFlag->Find(row->ID);
        if (!HasNotice(*row) && !isKnown && CheckSystemUnlockCondition(system)) OnSystemUnlock(system);
    }
}

}   // namespace game
