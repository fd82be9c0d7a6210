#include "data/player/PlayerAvatars.h"

#include "data/blocks/LevelData.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "framework/table/TableManager.h"
#include "tables/HeroCfg.h"
#include "tables/PlayerIconCfg.h"

#include <algorithm>

namespace game {
namespace {

bool OwnsShownHero(int cid) {
    return std::ranges::any_of(GetData<HeroSystemData>().AllHeros.Get(), [cid](const auto& entry) {
        const HeroCfg* row = entry.Value->Cid == cid ? entry.Value->Config() : nullptr;
        return row && row->IsShow;
    });
}

bool IsFree(const PlayerIconCfg& icon) { return icon.LockWay == int(AvatarUnlockType::Default); }

bool MayWear(const PlayerIconCfg& icon) {
    switch (AvatarUnlockType(icon.LockWay)) {
        case AvatarUnlockType::Default:
            return true;
        case AvatarUnlockType::HeroGet:
            return OwnsShownHero(icon.WayParameter);
        case AvatarUnlockType::StagePass:
            return icon.WayParameter < GetData<LevelData>().CurrentLevel;
        case AvatarUnlockType::ItemGet:
            return GetData<ItemsData>().ItemsDic->Get(icon.WayParameter) != 0;
    }
    return false;
}

const PlayerIconCfg* RowOf(int id) { return TableManager::Ins().GetTableData<PlayerIconCfg>(id); }

const PlayerIconCfg* Chosen(Property<int>& choice, const PlayerIconCfg* first, std::string_view missing) {
    if (choice == 0) {
        if (first) choice = first->ID;
        return first;
    }
    const PlayerIconCfg* row = RowOf(choice);
    if (!row) engine::Log(engine::LogLevel::Error, missing, choice.Get());
    return row;
}

}   // namespace

void PlayerAvatars::UpdateAvatorUnlockState() {
    const size_t before = GetData<PlayerDB>().UnlockAvatarList->size();
    for (const PlayerIconCfg& icon : TableManager::Ins().GetTable<PlayerIconCfg>())
        if (!IsUnlockAvatar(icon.ID) && MayWear(icon)) UnlockAvatar(icon.ID);
    if (GetData<PlayerDB>().UnlockAvatarList->size() != before) AvatarsUnlocked.Call();
}

void PlayerAvatars::UnlockAvatar(int id) {
    if (IsUnlockAvatar(id)) return;
    GetData<PlayerDB>().UnlockAvatarList.Edit().Set(id, true);
    const PlayerIconCfg* row = RowOf(id);
    if (row && !IsFree(*row)) GetData<PlayerDB>().NewUnlockAvatarList.Edit().Set(id, true);
}

bool PlayerAvatars::IsUnlockAvatar(int id) const { return GetData<PlayerDB>().UnlockAvatarList->Has(id); }

bool PlayerAvatars::IsNewUnlockAvatar(int id) const { return GetData<PlayerDB>().NewUnlockAvatarList->Has(id); }

void PlayerAvatars::RemoveNewUnlockAvatar(int id) { GetData<PlayerDB>().NewUnlockAvatarList.Edit().Remove(id); }

const PlayerIconCfg* PlayerAvatars::GetPlayerAvatar() {
    return Chosen(GetData<PlayerDB>().AvatarID, GetDefaultAvatar(PlayerIconType::Avatar),
                  "未找到头像，请检查PlayerIcon表，头像ID");
}

const PlayerIconCfg* PlayerAvatars::GetPlayerAvatarFrame() {
    return Chosen(GetData<PlayerDB>().AvatarFrameID, GetDefaultAvatar(PlayerIconType::Frame),
                  "未找到头像框，请检查PlayerIcon表，头像ID");
}

const PlayerIconCfg* PlayerAvatars::GetDefaultAvatar(PlayerIconType type) const {
    const auto icons = TableManager::Ins().GetTable<PlayerIconCfg>();
    const auto first =
        std::ranges::find_if(icons, [type](const auto& icon) { return icon.Type == int(type) && IsFree(icon); });
    return first == icons.end() ? nullptr : first;
}

void PlayerAvatars::ClearNewUnlockAvatar() { GetData<PlayerDB>().NewUnlockAvatarList = {}; }

}   // namespace game
