#include "data/blocks/FuncPushData.h"

#include "data/player/PlayerDB.h"
#include "data/player/PlayerHooks.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "engine/json/Json.h"
#include "framework/table/TableManager.h"
#include "tables/SystemUnlockCfg.h"

namespace game {

FuncPushData::FuncPushData() : DataBlock(DBNameConfig::FuncPushDBName, 1) {}

// The keys got a prefix, and the flags of opened features moved to the player record, where they are worked out anew.
bool FuncPushData::OnCompatible(const engine::Json& stored, int) {
    if (!engine::Child(stored, "FuncPush").is_object()) return true;
    for (const std::string& system : FuncPush->Keys()) PushFlag.Edit().Set(KeyOf(system), true);

    engine::OrderedMap<int, bool> unlocked;
    for (const SystemUnlockCfg& row : TableManager::Ins().GetTable<SystemUnlockCfg>())
        if (PlayerHooks::Ins().MeetsUnlockCondition(row.SystemUnlock)) unlocked.Set(row.ID, true);
    GetData<PlayerDB>().SystemUnlockFlag = std::move(unlocked);
    return true;
}

}   // namespace game
