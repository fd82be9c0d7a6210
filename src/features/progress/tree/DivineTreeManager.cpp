/*
 * Keeps the rules for the player's trees and fruits on top of the saved DivineTreeSystemData. Each
 * fruit kind has one entry, whose Number includes an attached copy, so spare copies are worked out
 * as Number minus that one. Mixing and refining first check the spare copies and then change the
 * counts through AddFruit. Skill steps, totals and red dots aren't stored but computed from the
 * saved data at each call, so they follow a change without further steps, while open windows have
 * to be told to redraw.
 */
#include "features/progress/tree/DivineTreeManager.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "features/progress/tree/DivineTreeWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/DivineTreeCfg.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/EquipSynthesisCfg.h"
#include "ui_common/city/CityEntries.h"

#include <algorithm>
#include <tuple>

namespace game {
namespace {

DivineTreeSystemData& Data() { return GetData<DivineTreeSystemData>(); }

// The lowest source quality first.
std::vector<const EquipSynthesisCfg*> MixingRules() {
    std::vector<const EquipSynthesisCfg*> rules;
    for (const EquipSynthesisCfg& rule : AllRows<EquipSynthesisCfg>())
        if (rule.Type == "Fruit") rules.push_back(&rule);
    // For fruits, MainCostID is the quality used up, TargetID the quality gained and CostID[0][0]
    // the number of fruits per mix. Rules with equal MainCostID keep their table order.
    std::ranges::stable_sort(rules, {}, &EquipSynthesisCfg::MainCostID);
    return rules;
}

std::vector<int> FruitKinds(int treeId, int quality) {
    std::vector<int> ids;
    for (const DivineTreeFruitCfg& row : AllRows<DivineTreeFruitCfg>())
        if (row.TreeID == treeId && row.Quality == quality) ids.push_back(row.ID);
    return ids;
}

// The list must not be empty; ProposeMix and Refine check this before they draw.
int DrawOne(const std::vector<int>& ids) { return ids[size_t(engine::SharedRandom().Range(0, int(ids.size())))]; }

int SumOf(const std::vector<FruitItem>& items) {
    int sum = 0;
    for (const FruitItem& item : items) sum += item.ShowNum;
    return sum;
}

std::vector<size_t> ActiveSteps(const DivineTree& tree) {
    std::vector<size_t> steps;
    const auto& conditions = tree.Config()->SkillUnlock;
    // Each step is tested on its own, so a later one can be active without an earlier one. With
    // two attached fruits of quality 3, the conditions {1, 5} and {3, 2} give just step 1.
    for (size_t step = 0; step < conditions.size(); ++step)
        if (DivineTreeManager::CountAttached(tree, conditions[step][0]) >= conditions[step][1]) steps.push_back(step);
    return steps;
}

ERedDotType RedDotOf(const std::vector<const Fruit*>& fruits) {
    // Any fruit that can be attached outweighs all new ones; an empty list gives Hide.
    if (std::ranges::any_of(fruits, &Fruit::CanAttach)) return ERedDotType::Reddot;
    return std::ranges::any_of(fruits, &Fruit::New) ? ERedDotType::New : ERedDotType::Hide;
}

}   // namespace

void DivineTreeManager::InitData() {
    // Adds just what is missing and leaves saved entries alone, so running it again does no harm.
    for (const DivineTreeCfg& row : AllRows<DivineTreeCfg>())
        if (!Data().Trees->Has(row.ID)) Data().Trees.Edit().Set(row.ID, DivineTree(row.ID));
    for (const DivineTreeFruitCfg& row : AllRows<DivineTreeFruitCfg>())
        if (!Data().Fruits->Has(row.ID)) Data().Fruits.Edit().Set(row.ID, Fruit(row.ID));
}

const DivineTree* DivineTreeManager::GetTreeByCid(int treeId) const { return Data().Trees->Find(treeId); }

std::vector<const DivineTree*> DivineTreeManager::GetAllTrees() const {
    std::vector<const DivineTree*> trees;
    // Saved trees without a table row are skipped, so callers can rely on Config(). A tree's
    // position in this list is the index that GetTreeByIdx and the windows use; it isn't the
    // tree's id.
    for (const auto& [id, tree] : Data().Trees.Get())
        if (AllRows<DivineTreeCfg>().Find(id)) trees.push_back(&tree);
    return trees;
}

DivineTree& DivineTreeManager::EditTree(int treeId) { return *Data().Trees.Edit().Find(treeId); }

const Fruit* DivineTreeManager::GetFruitByCid(int fruitId) const { return Data().Fruits->Find(fruitId); }

std::vector<const Fruit*> DivineTreeManager::GetAllFruitsByTreeCid(int treeId, int quality) const {
    std::vector<const Fruit*> fruits;
    for (const auto& [id, fruit] : Data().Fruits.Get()) {
        // Entries stay in the map when their count falls to 0, so these are left out. Those
        // without a table row must be left out too, because the sort below reads Config()
        // unchecked.
        const DivineTreeFruitCfg* row = fruit.Number != 0 ? fruit.Config() : nullptr;
        if (row && row->TreeID == treeId && (quality == AnyQuality || row->Quality == quality))
            fruits.push_back(&fruit);
    }
    std::ranges::sort(fruits, {}, [](const Fruit* fruit) {
        // The minus signs turn the ascending sort round: quality 4 becomes -4 and comes before -3.
        // The id settles ties, so the order is the same at each call.
        return std::tuple(-fruit->Config()->Quality, -fruit->Config()->SkillType, fruit->Cid);
    });
    return fruits;
}

std::vector<FruitItem> DivineTreeManager::Fruit2FruitItem(const DivineTree& tree,
                                                          const std::vector<const Fruit*>& fruits) {
    std::vector<FruitItem> items;
    for (const Fruit* fruit : fruits) {
        const bool isAttached = tree.IsFruitAttached(fruit->Cid);
        // Skips fruits with nothing to spare. An attached fruit with Number 1 is dropped, with
        // Number 3 it is listed with 2 copies; one that isn't attached is dropped at 0.
        if (fruit->Number != int(isAttached)) items.push_back({fruit, isAttached, fruit->Number - isAttached});
    }
    return items;
}

std::vector<FruitItem> DivineTreeManager::SpareFruits(const DivineTree& tree, int quality) const {
    return Fruit2FruitItem(tree, GetAllFruitsByTreeCid(tree.Cid, quality));
}

int DivineTreeManager::SpareCopies(int fruitId) const {
    const Fruit* fruit = GetFruitByCid(fruitId);
    return fruit ? fruit->Number - fruit->IsAttach() : 0;
}

void DivineTreeManager::AddFruit(int fruitId, int count) {
    // An unknown id is logged and changes nothing. A negative count takes copies away; nothing
    // here stops the number from falling below 0, so callers check SpareCopies first.
    if (!AllRows<DivineTreeFruitCfg>().Find(fruitId))
        return engine::Log(engine::LogLevel::Error, "配置表中不存在", fruitId, "水果");
    Fruit& fruit = Data().Fruits.Edit()[fruitId];
    // The index operator may just have created the entry, which then has no id yet.
    fruit.Cid = fruitId;
    // The sum is made in 64 bits, so it can't overflow before it is clamped: 2,147,483,647 plus 1
    // stays 2,147,483,647.
    fruit.Number = engine::ClampToInt(int64_t(fruit.Number) + count);
    fruit.New = true;
}

void DivineTreeManager::ClearNew(int fruitId) {
    // Looks before it edits, so an unknown id doesn't create an entry.
    if (const Fruit* fruit = GetFruitByCid(fruitId); fruit && fruit->New) Data().Fruits.Edit()[fruitId].New = false;
}

int DivineTreeManager::CountAttached(const DivineTree& tree, int quality) {
    int count = 0;
    for (const auto& [slot, fruit] : tree.FruitDatas()) count += fruit->Config()->Quality >= quality;
    return count;
}

int DivineTreeManager::GetTreeSkillsNum(int treeId) const { return int(ActiveSteps(*GetTreeByCid(treeId)).size()); }

bool DivineTreeManager::CheckMix(const DivineTree& tree) const {
    return std::ranges::any_of(MixingRules(), [&](const EquipSynthesisCfg* rule) {
        // The comparison is strict: at a cost of 3, three spare fruits give no dot and four do,
        // though ProposeMix already makes a mix of three.
        return SumOf(SpareFruits(tree, rule->MainCostID)) > rule->CostID[0][0];
    });
}

FruitMix DivineTreeManager::ProposeMix(const DivineTree& tree) const {
    FruitMix mix;
    for (const EquipSynthesisCfg* rule : MixingRules()) {
        // Reads the saved counts, which a proposal doesn't change, so fruits gained by one rule
        // aren't used up by the next.
        const std::vector<FruitItem> spare = SpareFruits(tree, rule->MainCostID);
        const std::vector<int> candidates = FruitKinds(tree.Cid, rule->TargetID);
        const int cost = rule->CostID[0][0];
        // Protects the draw from an empty list and the division from a cost of 0.
        if (candidates.empty() || cost < 1) continue;

        // Whole mixes only. At a cost of 3 with 4 and 3 spare copies, 7 / 3 gives 2 mixes and left
        // is 6: the first fruit gives 4, the second 2, and one copy remains.
        const int mixes = SumOf(spare) / cost;
        int left = mixes * cost;
        for (const FruitItem& item : spare) {
            const int taken = std::min(item.ShowNum, left);
            if (taken > 0) mix.Consumed[item.Fruit->Cid] += taken;
            left -= taken;
        }
        for (int i = 0; i < mixes; ++i) ++mix.Result[DrawOne(candidates)];
    }
    return mix;
}

bool DivineTreeManager::Mix(const FruitMix& mix) {
    // The proposal may be out of date by now, so all counts are checked before the first one
    // changes. A failure thus leaves everything as it was.
    for (const auto& [id, count] : mix.Consumed)
        if (SpareCopies(id) < count) return false;
    for (const auto& [id, count] : mix.Consumed) AddFruit(id, -count);
    for (const auto& [id, count] : mix.Result) AddFruit(id, count);
    ZaveDedi::EventMgr().Send(EventConfig::OnFruitCompose, {.Result = mix.Result});
    PlayerManager::Ins().UpdateFruitComposeTimes(mix.Result);
    return true;
}

std::vector<int> DivineTreeManager::RefineCandidates(int fruitId) {
    const DivineTreeFruitCfg& row = GetRow<DivineTreeFruitCfg>(fruitId);
    std::vector<int> ids = FruitKinds(row.TreeID, row.Quality);
    // May leave the list empty, if the fruit is the only one of its tree and quality.
    std::erase(ids, fruitId);
    return ids;
}

int DivineTreeManager::Refine(int fruitId) {
    const std::vector<int> candidates = RefineCandidates(fruitId);
    // Paying has to be the last step that can fail. If these checks came after it, the player
    // could lose the price and get nothing.
    if (candidates.empty() || SpareCopies(fruitId) < 1) return 0;
    const auto& price = GetRow<DivineTreeFruitCfg>(fruitId).Refine;
    constexpr std::string_view reason = TAEvents::NewResChangeReason::FruitWashConsume;
    // A fruit without a price is refined for free.
    if (!price.empty() && !SimDataManager::Ins().TrySpend(price[0], price[1], reason)) return 0;

    const int result = DrawOne(candidates);
    AddFruit(fruitId, -1);
    AddFruit(result, 1);
    return result;
}

ERedDotType DivineTreeManager::GetTreeRedDotType(int treeId) const {
    return CheckMix(*GetTreeByCid(treeId)) ? ERedDotType::Reddot : RedDotOf(GetAllFruitsByTreeCid(treeId));
}

ERedDotType DivineTreeManager::GetMainRedDotType() const {
    std::vector<const Fruit*> loose;
    for (const DivineTree* tree : GetAllTrees()) {
        if (CheckMix(*tree)) return ERedDotType::Reddot;
        // Unlike the dot of a single tree, this one ignores a fruit that has a copy in a slot,
        // even if it is new.
        for (const Fruit* fruit : GetAllFruitsByTreeCid(tree->Cid))
            if (!fruit->IsAttach()) loose.push_back(fruit);
    }
    return RedDotOf(loose);
}

void DivineTreeManager::RefreshReddot() const {
    // The list of trees is redrawn only if it is open; the city's entry is refreshed in either
    // case.
    if (auto* list = GetWindow<DivineTreePresenter>()) list->RefreshView();
    CityEntries::Refresh("DivineTree");
}

int DivineTreeManager::GetAttachedFruitNumByQuality(int quality) const {
    int count = 0;
    for (const DivineTree* tree : GetAllTrees()) count += CountAttached(*tree, quality);
    return count;
}

int DivineTreeManager::GetActivateTreeNum(int activeSteps) const {
    return int(std::ranges::count_if(
        GetAllTrees(), [&](const DivineTree* tree) { return GetTreeSkillsNum(tree->Cid) >= activeSteps; }));
}

std::vector<int> DivineTreeManager::GetTreeSkills(int treeId) const {
    const DivineTree& tree = *GetTreeByCid(treeId);
    std::vector<int> ids;
    for (const size_t step : ActiveSteps(tree))
        std::ranges::copy(tree.Config()->SkillID[step], std::back_inserter(ids));
    return ids;
}

std::vector<int> DivineTreeManager::GetFruitSkillListIds(int treeId) const {
    std::vector<int> ids;
    for (const auto& [slot, fruit] : GetTreeByCid(treeId)->FruitDatas())
        std::ranges::copy(fruit->Config()->SkillID, std::back_inserter(ids));
    return ids;
}

std::vector<int> DivineTreeManager::GetSkillListIds() const {
    std::vector<int> ids;
    for (const DivineTree* tree : GetAllTrees()) {
        std::ranges::copy(GetTreeSkills(tree->Cid), std::back_inserter(ids));
        std::ranges::copy(GetFruitSkillListIds(tree->Cid), std::back_inserter(ids));
    }
    return ids;
}

}   // namespace game
