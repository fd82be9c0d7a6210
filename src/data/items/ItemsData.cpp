#include "data/items/ItemsData.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/record/DBNameConfig.h"
#include "data/record/EncryptUtils.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "framework/define/GameConfig.h"
#include "framework/table/TableManager.h"
#include "tables/ItemsCfg.h"

namespace game {
namespace {

using Counts = engine::OrderedMap<int, int64_t>;

template <class Record>
Record ChangeOf(int id, int before, int after, std::string_view reason) {
    const int count = engine::ClampToInt(int64_t(after) - before);
    return {after, before, count, count >= 1 ? 1 : -1, id, std::string(reason)};
}

void Report(int id, int before, int after, std::string_view reason) {
    if (reason.empty()) return;
    if (id == GameConfig::ItemId::Diamond)
        Analytics::Track(TAEvents::DiamondChange, ChangeOf<TAParams::DiamondChange>(id, before, after, reason));
    if (id == GameConfig::ItemId::Gold)
        Analytics::Track(TAEvents::GoldChange, ChangeOf<TAParams::GoldChange>(id, before, after, reason));
}

}   // namespace

ItemsData::ItemsData() : DataBlock(DBNameConfig::ItemsDBName) {
    Counts counts;
    for (const ItemsCfg& item : TableManager::Ins().GetTable<ItemsCfg>()) counts.Add(item.ID, 0);
    for (const auto& [id, count] : GameConfig::WarehouseInitRes)
        if (counts.Has(id)) counts.Set(id, count);
    ItemsDic = std::move(counts);
}

void ItemsData::ConvertItemsDic() {
    if (EncryptFlag == 1) return;
    for (auto& [id, count] : ItemsDic.Edit()) count = EncryptUtils::Encrypt(engine::ClampToInt(count));
    EncryptFlag = 1;
}

int ItemsData::GetNumById(int id) {
    if (const int64_t* stored = ItemsDic->Find(id)) return EncryptUtils::Decrypt(*stored);
    ItemsDic.Edit().Add(id, 0);
    return 0;
}

int ItemsData::AddItem(int id, int num, std::string_view reason) { return Change(id, GetNumById(id), num, reason); }

int ItemsData::SubItem(int id, int num, std::string_view reason) {
    if (!ItemsDic->Has(id)) {
        engine::Log(engine::LogLevel::Error, "无此道具，传入资源ID错误！ID:", id);
        return 0;
    }
    const int before = GetNumById(id);
    return before < num ? before : Change(id, before, -int64_t(num), reason);
}

// A count stops at the highest number there is.
int ItemsData::Change(int id, int before, int64_t change, std::string_view reason) {
    const int after = engine::ClampToInt(before + change);
    ResetItemNum(id, after);
    Report(id, before, after, reason);
    return after;
}

void ItemsData::ResetItemNum(int id, int num) { ItemsDic.Edit().Set(id, EncryptUtils::Encrypt(num)); }

}   // namespace game
