#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/unlock/PlayerSystemUnlock.h"

#include <string>
#include <string_view>

namespace game {

struct SystemUnlockCfg;

// What is still missing. Type 0: nothing.
struct SystemUnlockStruct {
    int Type = 0;
    int UnlockLv = 0;   // the level, player level or number of trophies
    std::string NameKey = {}, SystemName = {};
};

// Unlocks features as the player progresses. Every menu, button and manager checks here:
//
//     if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::Shop)) return;
class SystemUnlockManager final : public BaseManager<SystemUnlockManager> {
public:
    SystemUnlockManager();
    ~SystemUnlockManager() override;

    void Init() override { RefreshUnPopFuncUnlockState(); }
    void EnterScene(BaseScene*) override { RefreshUnPopFuncUnlockState(); }

    // By feature, in the order of the table.
    const engine::OrderedMap<PlayerSystemUnlock, const SystemUnlockCfg*>& AllSystemUnlockCfgDict();

    // Whether the player may use it. Features with a pop-up of their own open once the player has seen that.
    bool CheckSystemUnlock(PlayerSystemUnlock system, SystemUnlockStruct* unlockTag = nullptr);
    // The same for a tap: a locked feature tells the player what is missing.
    bool CheckOrTell(PlayerSystemUnlock system);
    // Whether its conditions hold, seen or not.
    bool CheckSystemUnlockCondition(PlayerSystemUnlock system, SystemUnlockStruct* unlockTag = nullptr);
    static bool CheckUnlockCondition(int type, int pram, SystemUnlockStruct* unlockTag = nullptr);
    // Whether the pop-up queue announces it.
    static bool HasNotice(const SystemUnlockCfg& row);
    // Whether its button is shown in the city, even if it is still locked.
    bool CheckSystemCanShow(PlayerSystemUnlock system);

    // The hint that tells what is missing; shown as a tip if asked for.
    std::string SystemUnlockHud(const SystemUnlockStruct& unlock, bool isShowHud, bool showSystemName);
    std::string GetSystemUnlockIcon(PlayerSystemUnlock system);
    std::string GetSystemName(PlayerSystemUnlock system);   // in the player's language

    void OnSystemUnlock(PlayerSystemUnlock system);   // for the first time
    void RefreshUnPopFuncUnlockState();               // opens what is due and has no pop-up

private:
    const SystemUnlockCfg* FindRow(PlayerSystemUnlock system);
    const SystemUnlockCfg* FindRowOrLog(PlayerSystemUnlock system);

    engine::OrderedMap<PlayerSystemUnlock, const SystemUnlockCfg*> _allSystemUnlockCfgDict;
};

}   // namespace game
