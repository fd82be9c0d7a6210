/*
 * Reads the gift pack table and combines its rows with the player's purchase counts and level.
 * Rows are picked by part, and optionally by loop, then turned into GiftStructs with rolled
 * rewards and the number still for sale. Loops are stages of a part, and each row's LoopUp
 * conditions decide whether it counts as reached.
 */
#include "features/shop/GiftPackTool.h"

#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/collection/StableSort.h"
#include "framework/table/Rows.h"
#include "tables/ShopGiftPackCfg.h"

#include <algorithm>

namespace game::GiftPackTool {

namespace {

// The values are the first number of a LoopUp condition, so PassedLevel is 2 and the order is
// fixed by the table.
enum LoopCondition { Refreshes = 1, PassedLevel };
constexpr int lockedByLevel = 1;

// The current level itself isn't passed yet: at level 6, 5 is passed and 6 is not.
bool HasPassed(int level) { return GetData<LevelData>().CurrentLevel.Get() > level; }

Rows RowsOf(int part) {
    Rows rows;
    for (const ShopGiftPackCfg& row : AllRows<ShopGiftPackCfg>())
        if (row.Part == part) rows.push_back(&row);
    return rows;
}

bool IsLoopUnlocked(const ShopGiftPackCfg& gift) {
    // All conditions must hold, and an empty list is unlocked. {1, 3} needs 3 refreshes of the
    // part and {2, 10} needs level 10 passed. Conditions with fewer than two numbers or of another
    // kind don't block.
    return std::ranges::all_of(gift.LoopUp, [&](const CfgArray<int>& condition) {
        if (condition.size() < 2) return true;
        if (condition[0] == Refreshes) return GetData<PlayerDB>().GetGiftPackRefreshCount(gift.Part) >= condition[1];
        return condition[0] != PassedLevel || HasPassed(condition[1]);
    });
}

}   // namespace

std::vector<GiftStruct> GetGiftCfg(int giftType, bool sortResidueNum, bool sortStall) {
    return GetGiftCfg(RowsOf(giftType), sortResidueNum, sortStall);
}

std::vector<GiftStruct> GetGiftCfg(const Rows& rows, bool sortResidueNum, bool sortStall) {
    std::vector<GiftStruct> gifts;
    for (const ShopGiftPackCfg* row : rows) {
        gifts.push_back({.Id = row->ID, .Config = row, .ResidueNum = GetResidueNum(*row)});
        DropBag::Of(row->Reward).Roll(gifts.back().RwdDic);
    }
    if (sortResidueNum) engine::StableSortBy(gifts, [](const GiftStruct& gift) { return int(gift.ResidueNum == 0); });
    // Being stable, this sort makes Stall the main key and keeps sold-out gifts last within a
    // stall. A sold-out gift in stall 1 follows the others there, but precedes stall 2.
    if (sortStall) engine::StableSortBy(gifts, [](const GiftStruct& gift) { return gift.Config->Stall; });
    return gifts;
}

Rows GetGiftPackCfgs(int part, int loop) {
    Rows rows = RowsOf(part);
    std::erase_if(rows, [loop](const ShopGiftPackCfg* row) { return row->Loop != loop; });
    return rows;
}

// Returns 0 if no row of the part is unlocked. A higher loop counts even if a lower one is still
// locked.
int GetShopGiftPackMaxLoop(int part) {
    int highest = 0;
    for (const ShopGiftPackCfg* row : RowsOf(part))
        if (IsLoopUnlocked(*row)) highest = std::max(highest, row->Loop);
    return highest;
}

void GiftTimesReset(int part, int loop) {
    for (const ShopGiftPackCfg* row : GetGiftPackCfgs(part, loop)) PlayerManager::Ins().UpdateGiftTimes(row->ID, 0);
}

bool CheckGiftLock(const ShopGiftPackCfg& gift) {
    // Only the level condition can lock a gift; any other type counts as unlocked.
    return gift.UnlockConditonType != lockedByLevel || HasPassed(gift.ConditonPara);
}

// Never negative, although a late order can exceed the gift's limit.
int GetResidueNum(const ShopGiftPackCfg& gift) {
    return std::max(0, gift.LimitNum - PlayerManager::Ins().GetGiftTimes(gift.ID));
}

// Adds one without checking the limit, since GetResidueNum clamps the remainder at 0.
void CountPurchase(const ShopGiftPackCfg& gift) {
    PlayerManager& player = PlayerManager::Ins();
    player.UpdateGiftTimes(gift.ID, player.GetGiftTimes(gift.ID) + 1);
}

std::vector<GiftStruct> GetEnableGiftsByType(EGiftType type) {
    std::vector<GiftStruct> gifts = GetGiftCfg(int(type), true, true);
    // Removing gifts keeps the order of the rest, so the result is still sorted by Stall.
    std::erase_if(gifts, [](const GiftStruct& gift) { return gift.ResidueNum == 0 || !CheckGiftLock(*gift.Config); });
    return gifts;
}

}   // namespace game::GiftPackTool
