#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <optional>
#include <vector>

namespace game {

struct DivineTreeCfg;
struct DivineTreeFruitCfg;

// A kind of fruit that the player has or had.
struct Fruit {
    Fruit() = default;
    explicit Fruit(int cid) : Cid(cid) {}

    int Number = 0;     // how many
    bool New = false;   // changed since the player last looked
    int Cid = 0;

    const DivineTreeFruitCfg* Config() const;   // null if the table no longer has the row

    // Whether its tree has room for it, or a weaker fruit of the same skill.
    bool CanAttach() const;
    bool IsAttach() const;
};
RECORD(Fruit, Number, New, Cid)

// A tree with five slots for fruits.
struct DivineTree {
    DivineTree() = default;
    explicit DivineTree(int cid);

    int Cid = 0;
    engine::OrderedMap<int, int> Fruits;   // slot, 0 to 4, to fruit; 0: free
    std::vector<int> UnLockSkillIdxs;      // of SkillUnlock in the tree's row; one reached is kept

    const DivineTreeCfg* Config() const;                        // null if the table no longer has the row
    engine::OrderedMap<int, const Fruit*> FruitDatas() const;   // by slot; only those with a row

    // Both save the tree and notify the tasks.
    void AttachFruit(const Fruit& fruit, int fruitPosition);
    void DetachFruit(int fruitPosition);

    bool IsFruitAttached(int fruitCid) const { return TryGetFruitPosition(fruitCid).has_value(); }
    std::optional<int> TryGetFruitPosition(int fruitCid) const;
    int GetEmptyPos() const { return TryGetFruitPosition(0).value_or(-1); }

private:
    void UnlockSkills();
    void Changed() const;
};
RECORD(DivineTree, Cid, Fruits, UnLockSkillIdxs)

class DivineTreeSystemData : public DataBlock {
public:
    DivineTreeSystemData();
    Property<engine::OrderedMap<int, DivineTree>> Trees{this, "Trees"};
    Property<engine::OrderedMap<int, Fruit>> Fruits{this, "Fruits"};
};

}   // namespace game
