/*
 * Holds the rules for unlocking, upgrading and equipping talents and for the price of draws.
 * Talents are shared pointers, so a change inside one does not pass through the _AllTelents
 * property; each change therefore ends in Save(), which reports it for the whole block. Purchases
 * go through Pay, which takes the items before the talent changes. Slots and equipped state are
 * read for CurrentGroup unless a group is passed in.
 */
#include "data/blocks/TalentSystemData.h"

#include "data/items/ItemsData.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "engine/json/Json.h"
#include "framework/table/TableManager.h"
#include "tables/TalentCfg.h"
#include "tables/TalentRamdonConsumeCfg.h"

#include <algorithm>

namespace game {
namespace {

// A cost is an item id and a count: {7, 30} needs 30 of item 7. A shorter list counts as
// unpayable, not as free.
bool CanPay(const CfgArray<int>& cost) {
    return cost.size() >= 2 && GetData<ItemsData>().GetNumById(cost[0]) >= cost[1];
}

// Takes nothing unless the whole price is there. A null row fails, so callers can pass a lookup
// result directly.
bool Pay(const TalentCfg* row, std::string_view reason) {
    if (!row || !CanPay(row->Consume)) return false;
    GetData<ItemsData>().SubItem(row->Consume[0], row->Consume[1], reason);
    return true;
}

const TalentRamdonConsumeCfg* DrawRow(int number) {
    return TableManager::Ins().GetTableData<TalentRamdonConsumeCfg>(number);
}

std::vector<int> CopyOf(const CfgArray<int>& numbers) { return {numbers.begin(), numbers.end()}; }

void Save() { GetData<TalentSystemData>().SaveData(); }

int SortValueOf(const std::shared_ptr<TalentData>& talent) {
    const TalentCfg* row = talent->Config();
    return row ? row->SortValue : 0;
}

}   // namespace

// A talent

int TalentData::PlaceIn(int group) const { return group >= 0 && group < 3 ? GroupIndexs[size_t(group)] : -1; }

int TalentData::GroupIndex() const { return PlaceIn(GetData<TalentSystemData>().CurrentGroup); }

const TalentCfg* TalentData::Config() const { return TalentSystemData::GetTalentCfg(Id, Lv); }

// The fallback gives the top level's row, so a result does not prove that a next level exists;
// IsCanUpgrade tells that.
const TalentCfg* TalentData::NextLvConfig() const {
    const TalentCfg* next = TalentSystemData::GetTalentCfg(Id, Lv + 1);
    return next ? next : Config();
}

int TalentData::Quality() const {
    const TalentCfg* row = Config();
    return row ? row->Quality : 0;
}

bool TalentData::IsCanUpgrade() const { return TalentSystemData::IsHaveLv(Id, Level() + 1); }

void TalentData::Unlock() {
    IsUnlock = true;
    Save();
}

void TalentData::Upgrade(int levels) {
    Lv = Level() + levels;
    Save();
}

// Changes only this talent. Another one in the same slot stays there until it is unequipped
// itself.
void TalentData::EquipOnbody(int index) {
    GroupIndexs.at(size_t(GetData<TalentSystemData>().CurrentGroup.Get())) = index;
    Save();
}

void TalentData::WriteJson(engine::JsonWriter& writer) const {
    writer.BeginObject().Key("Lv").Write(Lv).Key("Id").Write(Id).Key("IsUnlock").Write(IsUnlock);
    writer.Key("GroupIndexs").Write(GroupIndexs).Key("GroupIndex").Write(GroupIndex());
    writer.Key("Level").Write(Level()).EndObject();
}

void TalentData::ReadJson(const engine::Json& json) {
    Lv = engine::Get(json, "Lv", Lv);
    Id = engine::Get(json, "Id", Id);
    IsUnlock = engine::Get(json, "IsUnlock", IsUnlock);
    GroupIndexs = engine::Get(json, "GroupIndexs", GroupIndexs);
    // PlaceIn and EquipOnbody rely on three entries. A stored {2} becomes {2, -1, -1}, and a
    // longer list is cut.
    GroupIndexs.resize(3, -1);
}

// All talents

TalentSystemData::TalentSystemData() : DataBlock(DBNameConfig::TalentSystemName) {
    for (const TalentCfg& row : TableManager::Ins().GetTable<TalentCfg>())
        _AllTelents.Edit().Add(row.Talentid, CreateTelent(row.Talentid));
}

// Compares with the price row of each talent's present level; the first match wins. Ids of 0 or
// less find nothing.
std::shared_ptr<TalentData> TalentSystemData::GetTelentByDebrisId(int itemId) const {
    for (const auto& [id, talent] : _AllTelents.Get()) {
        const TalentCfg* row = talent->Config();
        if (itemId > 0 && row && !row->Consume.empty() && row->Consume[0] == itemId) return talent;
    }
    return nullptr;
}

// Reading the list can spend items. Talents are tried in map order, before sorting, so the earlier
// one gets items that suffice for just one. Equal SortValues keep map order, and a talent without
// a row sorts as 0.
TalentSystemData::TalentList TalentSystemData::GetAllTelents() {
    TalentList talents = _AllTelents->Values();
    for (const auto& talent : talents)
        if (!talent->IsUnlock) TelentsUnlock(*talent);
    std::ranges::stable_sort(talents, {}, SortValueOf);
    return talents;
}

// Goes through GetAllTelents, so it may unlock talents too. Those still locked add 0.
int TalentSystemData::GetTotalLevel() {
    int sum = 0;
    for (const auto& talent : GetAllTelents()) sum += talent->Level();
    return sum;
}

TalentSystemData::TalentList TalentSystemData::GetTalentOnBody() const {
    TalentList talents = _AllTelents->Values();
    std::erase_if(talents, [](const auto& talent) { return !talent->IsEquip(); });
    return talents;
}

// Free slots have no entry, and a group outside 0 to 2 gives an empty map.
engine::OrderedMap<int, std::shared_ptr<TalentData>> TalentSystemData::GetTelentGroup(int group) const {
    engine::OrderedMap<int, std::shared_ptr<TalentData>> byPlace;
    for (const auto& [id, talent] : _AllTelents.Get())
        if (talent->IsOnGroup(group)) byPlace.Set(talent->PlaceIn(group), talent);
    return byPlace;
}

std::vector<int> TalentSystemData::GetTalentList() const {
    std::vector<int> list;
    for (const auto& talent : GetTalentOnBody()) {
        const int level = talent->Level();
        // From level 100 on, the level needs three digits: talent 5 at level 120 gives 5 * 1000 +
        // 120 = 5120.
        list.push_back(talent->Id * (level < 100 ? 100 : 1000) + level);
    }
    return list;
}

// Does not look at IsUnlock, so pass only locked talents, as GetAllTelents does; another would be
// charged again.
bool TalentSystemData::TelentsUnlock(TalentData& talent) {
    if (!Pay(talent.Config(), "UnLockTalent")) return false;
    talent.Unlock();
    return true;
}

// The price is in the next level's row. The level check must come first, because at the top
// NextLvConfig returns the current row and its price would be taken for nothing.
bool TalentSystemData::TelentsUpgrade(TalentData& talent) {
    if (!talent.IsCanUpgrade() || !Pay(talent.NextLvConfig(), "UpgradeTalent")) return false;
    talent.Upgrade(1);
    return true;
}

void TalentSystemData::SetRandomCount(int count) {
    const auto rows = int(TableManager::Ins().GetTable<TalentRamdonConsumeCfg>().size());
    // With 10 rows, 11 becomes 10, so RandomOnce stays at the last price. The inner max keeps the
    // upper bound at 1 for an empty table, as std::clamp needs bounds in order.
    RandomCount = std::clamp(count, 1, std::max(rows, 1));
}

std::vector<int> TalentSystemData::FirstRandomCost() const {
    const auto* row = DrawRow(RandomCount);
    return row ? CopyOf(row->FirstCost) : std::vector<int>();
}

std::vector<int> TalentSystemData::CommonRandomCost() const {
    const auto* row = DrawRow(RandomCount);
    return row ? CopyOf(row->RandomCost) : std::vector<int>();
}

// True when the slot is empty in the current group and an unlocked talent has no slot there. That
// talent may still be placed in another group.
bool TalentSystemData::IsHasFieldRedPoint(int index) const {
    const auto& talents = _AllTelents.Get();
    const auto isThere = [&](const auto& entry) { return entry.Value->GroupIndex() == index; };
    const auto isFree = [](const auto& entry) { return entry.Value->IsUnlock && !entry.Value->IsEquip(); };
    return std::ranges::none_of(talents, isThere) && std::ranges::any_of(talents, isFree);
}

// Looks at FirstCost alone; being able to pay RandomCost does not count.
bool TalentSystemData::IsHasRandomRedPoint() const {
    const auto* row = DrawRow(RandomCount);
    return row && CanPay(row->FirstCost);
}

bool TalentSystemData::IsHasSystemRedPoint() const {
    for (int index = 0; index < TotalFiledCount; ++index)
        if (IsHasFieldRedPoint(index)) return true;
    return IsHasRandomRedPoint();
}

// The lower bound of 1 lets a locked talent, whose Level() is 0, find its first row. A level above
// the table's highest gives null, which is how IsHaveLv detects the end.
const TalentCfg* TalentSystemData::GetTalentCfg(int talentId, int lv) {
    const auto rows = TableManager::Ins().GetTable<TalentCfg>();
    const auto row = std::ranges::find_if(
        rows, [&](const TalentCfg& each) { return each.Talentid == talentId && each.Level == std::max(lv, 1); });
    return row == rows.end() ? nullptr : row;
}

}   // namespace game
