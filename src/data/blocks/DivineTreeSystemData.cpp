#include "data/blocks/DivineTreeSystemData.h"

#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/TableManager.h"
#include "tables/DivineTreeCfg.h"
#include "tables/DivineTreeFruitCfg.h"

#include <algorithm>

namespace game {
namespace {

constexpr int places = 5;

DivineTreeSystemData& Block() { return GetData<DivineTreeSystemData>(); }

}   // namespace

DivineTreeSystemData::DivineTreeSystemData() : DataBlock(DBNameConfig::DivineTreeSystemName) {}

const DivineTreeFruitCfg* Fruit::Config() const { return TableManager::Ins().GetTableData<DivineTreeFruitCfg>(Cid); }

bool Fruit::CanAttach() const {
    const auto* row = Config();
    const DivineTree* tree = row ? Block().Trees->Find(row->TreeID) : nullptr;
    if (!tree || tree->IsFruitAttached(Cid)) return false;
    for (const auto& [place, fruit] : tree->FruitDatas())
        if (fruit->Config()->SkillType == row->SkillType) return fruit->Config()->Quality < row->Quality;
    return tree->GetEmptyPos() >= 0;
}

bool Fruit::IsAttach() const {
    return std::ranges::any_of(Block().Trees.Get(), [&](const auto& tree) { return tree.Value.IsFruitAttached(Cid); });
}

DivineTree::DivineTree(int cid) : Cid(cid) {
    for (int place = 0; place < places; ++place) Fruits.Add(place, 0);
}

const DivineTreeCfg* DivineTree::Config() const { return TableManager::Ins().GetTableData<DivineTreeCfg>(Cid); }

engine::OrderedMap<int, const Fruit*> DivineTree::FruitDatas() const {
    engine::OrderedMap<int, const Fruit*> fruits;
    for (int place = 0; place < places; ++place)
        if (const Fruit* fruit = Block().Fruits->Find(Fruits.Get(place)); fruit && fruit->Config())
            fruits.Add(place, fruit);
    return fruits;
}

std::optional<int> DivineTree::TryGetFruitPosition(int fruitCid) const {
    for (int place = 0; place < places; ++place)
        if (Fruits.Get(place) == fruitCid) return place;
    return std::nullopt;
}

void DivineTree::AttachFruit(const Fruit& fruit, int fruitPosition) {
    Fruits.Set(fruitPosition, fruit.Cid);
    UnlockSkills();
    Changed();
}

void DivineTree::DetachFruit(int fruitPosition) {
    Fruits.Set(fruitPosition, 0);
    Changed();
}

void DivineTree::UnlockSkills() {
    const auto* row = Config();
    if (!row) return;
    const auto fruits = FruitDatas();
    for (size_t i = 0; i < row->SkillUnlock.size(); ++i) {
        const int lowest = row->SkillUnlock[i][0], needed = row->SkillUnlock[i][1];
        const auto fitting =
            std::ranges::count_if(fruits, [&](const auto& entry) { return entry.Value->Config()->Quality >= lowest; });
        const bool isKnown = std::ranges::find(UnLockSkillIdxs, int(i)) != UnLockSkillIdxs.end();
        if (fitting >= needed && !isKnown) UnLockSkillIdxs.push_back(int(i));
    }
}

void DivineTree::Changed() const {
    Block().OnPropertyChanged();
    ZaveDedi::EventMgr().Send(EventConfig::OnFruitChange);
}

}   // namespace game
