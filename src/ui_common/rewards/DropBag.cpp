#include "ui_common/rewards/DropBag.h"

#include "data/player/RankTool.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "framework/table/TableManager.h"
#include "tables/DropCfg.h"
#include "ui_common/rewards/RewardHooks.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <unordered_map>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

constexpr int always = 10'000;

bool IsAvailable(const DropCfg& row) {
    return row.ContentType != DropBag::HeroChip || RewardHooks::Ins().IsChipAvailable(row.ContentId);
}

// False, with a log line, for a bag that is being rolled already.
bool Enter(int bagId, std::vector<int>& open) {
    if (std::ranges::find(open, bagId) != open.end()) {
        Log(LogLevel::Error, fmt::format("循环引用: list:{} current:{}", open, bagId));
        return false;
    }
    open.push_back(bagId);
    return true;
}

}   // namespace

void AddIntDic(RewardMap& rewards, int id, int count) {
    int& sum = rewards[id];
    sum = engine::ClampToInt(int64_t(sum) + count);
}

void MergeIntDic(RewardMap& rewards, const RewardMap& more) {
    for (const auto& [id, count] : more) AddIntDic(rewards, id, count);
}

// All bags, found by id. The drop table never changes once it is loaded.
class DropTable {
public:
    DropTable() {
        for (const DropCfg& row : TableManager::Ins().GetTable<DropCfg>()) {
            DropBag& bag = _bags[row.DropBagId];
            bag._id = row.DropBagId;
            bag._rows.push_back(&row);
            if (row.BagIndex >= bag._typeIndex) continue;
            bag._typeIndex = row.BagIndex;
            bag._type = DropBag::RandomType(row.RandomType);
        }
    }

    const DropBag* Find(int bagId) const {
        const auto found = _bags.find(bagId);
        return found == _bags.end() ? nullptr : &found->second;
    }

private:
    std::unordered_map<int, DropBag> _bags;
};

const DropBag& DropBag::Of(int bagId) {
    static engine::PerRun<DropTable> table;
    static const DropBag empty;
    if (const DropBag* bag = table->Find(bagId)) return *bag;
    Log(LogLevel::Error, "没有找到bagID为", bagId, "的掉落配置");
    return empty;
}

RewardMap DropBag::Roll(int times) const {
    RewardMap rewards;
    for (int i = 0; i < times; ++i) Roll(rewards);
    return rewards;
}

int DropBag::Roll(RewardMap& rewards) const {
    std::vector<int> open;
    return RollInside(rewards, open);
}

int DropBag::RollInside(RewardMap& rewards, std::vector<int>& open) const {
    if (_rows.empty() || !Enter(_id, open)) return -1;
    int picked = -1;
    if (_type == RandomType::Dependent)
        picked = RollDependent(rewards, open);
    else if (_type == RandomType::Independent)
        RollIndependent(rewards, open);
    open.pop_back();
    return picked;
}

int DropBag::RollDependent(RewardMap& rewards, std::vector<int>& open) const {
    const int rank = RankTool::GetRankPre();
    std::vector<int> weights;
    weights.reserve(_rows.size());
    for (const DropCfg* row : _rows) {
        const bool counts = (row->Rank == AnyRank || row->Rank == rank) && IsAvailable(*row);
        weights.push_back(counts ? row->ContentWeight : 0);
    }
    const int picked = engine::SharedRandom().Weighted(weights);
    const DropCfg& row = *_rows[size_t(picked)];
    if (row.ContentType == Bag)
        Of(row.ContentId).RollInside(rewards, open);
    else
        AddIntDic(rewards, row.ContentId, row.ContentNum);
    return picked;
}

void DropBag::RollIndependent(RewardMap& rewards, std::vector<int>& open) const {
    const int rank = RankTool::GetRankPre();
    for (const DropCfg* row : _rows) {
        const bool drops = engine::SharedRandom().Range(0, always) < row->ContentWeight;
        if (!drops || (row->Rank != AnyRank && row->Rank != rank)) continue;
        if (!IsAvailable(*row))
            Log(LogLevel::Log, "排除未解锁且未拥有的英雄的碎片: ", row->ID);
        else if (row->ContentType == Bag)
            Of(row->ContentId).RollInside(rewards, open);
        else
            AddIntDic(rewards, row->ContentId, row->ContentNum);
    }
}

void DropBag::ForEachPossible(const engine::Callback<void(int id, int count)>& see) const {
    std::vector<int> open;
    ForEachInside(see, open);
}

void DropBag::ForEachInside(const engine::Callback<void(int id, int count)>& see, std::vector<int>& open) const {
    if (_rows.empty() || !Enter(_id, open)) return;
    for (const DropCfg* row : _rows) {
        if (row->ContentType == Bag)
            Of(row->ContentId).ForEachInside(see, open);
        else
            see(row->ContentId, row->ContentNum);
    }
    open.pop_back();
}

}   // namespace game
