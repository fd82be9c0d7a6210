#pragma once

#include "data/blocks/DivineTreeSystemData.h"
#include "framework/manager/BaseManager.h"

#include <vector>

namespace game {

// The numbers are pages of the windows' controllers.
enum class ERedDotType { Hide, Reddot, New };

// The spare copies of a fruit: those that aren't in a slot of its tree.
struct FruitItem {
    const game::Fruit* Fruit = nullptr;
    bool IsAttach = false;
    int ShowNum = 0;
    ERedDotType RedDot = ERedDotType::Hide;
};

using FruitCounts = engine::OrderedMap<int, int>;   // by fruit id

// The fruits that a mix would use up, and those that it would give.
struct FruitMix {
    FruitCounts Consumed = {}, Result = {};
};

// The divine trees, each with five slots for its fruits, and the player's fruits. The feature is dormant: nothing
// grants a fruit, and no battle reads the skills. Tree ids must exist, except in GetTreeByCid.
class DivineTreeManager final : public BaseManager<DivineTreeManager> {
public:
    static constexpr int SlotCount = 5, AnyQuality = -1;

    DivineTreeManager() { InitData(); }
    void InitData();   // adds the trees and fruits that are new in the tables

    const DivineTree* GetTreeByCid(int treeId) const;
    const DivineTree& GetTreeByIdx(int index) const { return *GetAllTrees().at(size_t(index)); }
    std::vector<const DivineTree*> GetAllTrees() const;
    DivineTree& EditTree(int treeId);

    const Fruit* GetFruitByCid(int fruitId) const;
    // The owned ones: the highest quality first, then the highest skill type, then the lowest id.
    std::vector<const Fruit*> GetAllFruitsByTreeCid(int treeId, int quality = AnyQuality) const;
    static std::vector<FruitItem> Fruit2FruitItem(const DivineTree& tree, const std::vector<const Fruit*>& fruits);
    void AddFruit(int fruitId, int count);   // also marks it as new
    void ClearNew(int fruitId);

    // How many of the tree's attached fruits have at least this quality.
    static int CountAttached(const DivineTree& tree, int quality);
    int GetTreeSkillsNum(int treeId) const;

    // For the red dot. Requires one spare fruit more than a mix needs.
    bool CheckMix(const DivineTree& tree) const;
    FruitMix ProposeMix(const DivineTree& tree) const;   // draws again at each call
    bool Mix(const FruitMix& mix);                       // false if the spare fruits don't suffice any more

    // The other fruits of the same tree and quality.
    static std::vector<int> RefineCandidates(int fruitId);
    // Replaces a spare copy with one of the candidates, takes the price and returns the new fruit. Returns 0 and
    // changes nothing if there is no spare copy or no candidate, or the player can't pay.
    int Refine(int fruitId);

    ERedDotType GetTreeRedDotType(int treeId) const;
    ERedDotType GetMainRedDotType() const;
    void RefreshReddot() const;

    // For tasks.
    int GetAttachedFruitNumByQuality(int quality) const;
    int GetActivateTreeNum(int activeSteps) const;

    // Nothing in the game calls these yet.

    // SkillList ids: of the active skill steps, of the attached fruits, and of both for all trees.
    std::vector<int> GetTreeSkills(int treeId) const;
    std::vector<int> GetFruitSkillListIds(int treeId) const;
    std::vector<int> GetSkillListIds() const;

private:
    std::vector<FruitItem> SpareFruits(const DivineTree& tree, int quality) const;
    int SpareCopies(int fruitId) const;
};

}   // namespace game
