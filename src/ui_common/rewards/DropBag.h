#pragma once

#include "engine/core/Callback.h"
#include "engine/core/collection/OrderedMap.h"

#include <vector>

namespace game {

struct DropCfg;

// Items to give or take: id to count, in insertion order.
using RewardMap = engine::OrderedMap<int, int>;

void AddIntDic(RewardMap& rewards, int id, int count);
void MergeIntDic(RewardMap& rewards, const RewardMap& more);

// The rows of the drop table that share a bag id. A bag is rolled afresh each time, with the bags inside it:
//
//     const RewardMap rewards = DropBag::Of(601).Roll();
//
// A bag that contains itself adds nothing there; the packer refuses such tables.
class DropBag {
public:
    // DropCfg::ContentType, where it matters, and the Rank of rows that count at every rank.
    enum ContentType { Bag = 2, Chest, HeroChip };
    static constexpr int AnyRank = -1;

    // A bag without rows is logged; it yields nothing.
    static const DropBag& Of(int bagId);

    enum class RandomType { Dependent = 0, Independent = 1 };   // one row by weight; or each row by its own chance

    // Returns the sum of so many rolls.
    RewardMap Roll(int times = 1) const;
    // Adds one roll to the rewards. Returns the position of the picked row, or -1 for a bag whose rows are tried one by
    // one.
    int Roll(RewardMap& rewards) const;

    // Every row that isn't a bag, those of the bags inside included, whatever its chance.
    void ForEachPossible(const engine::Callback<void(int id, int count)>& see) const;

    const std::vector<const DropCfg*>& Rows() const { return _rows; }

private:
    friend class DropTable;

    int RollInside(RewardMap& rewards, std::vector<int>& open) const;
    int RollDependent(RewardMap& rewards, std::vector<int>& open) const;
    void RollIndependent(RewardMap& rewards, std::vector<int>& open) const;
    void ForEachInside(const engine::Callback<void(int id, int count)>& see, std::vector<int>& open) const;

    int _id = 0;
    RandomType _type = RandomType::Dependent;
    int _typeIndex = 1000;   // the lowest position so far; the row with it decides the type
    std::vector<const DropCfg*> _rows;
};

}   // namespace game
