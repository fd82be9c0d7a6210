#pragma once

#include "ui_common/rewards/DropBag.h"

#include <vector>

namespace game {

struct ShopGiftPackCfg;

// The list that a gift belongs to: ShopGiftPackCfg::Part.
enum class EGiftType { BigRich = 1, Daily, Weekly, Monthly, Carnival, ChapterGift, SevenWelfare1 = 101, Rank = 201 };

struct GiftStruct {
    int Id = 0;
    const ShopGiftPackCfg* Config = nullptr;
    int ResidueNum = 0;      // purchases left
    RewardMap RwdDic = {};   // for display only: the bag is rolled again at the purchase
};

// The queries that all windows with lists of gift packs share.
namespace GiftPackTool {

using Rows = std::vector<const ShopGiftPackCfg*>;

// `sortResidueNum` puts sold-out gifts last. `sortStall` then orders all of them by their place.
std::vector<GiftStruct> GetGiftCfg(int giftType, bool sortResidueNum, bool sortStall);
std::vector<GiftStruct> GetGiftCfg(const Rows& rows, bool sortResidueNum, bool sortStall);

// A list shows the rows of one cycle at a time.
Rows GetGiftPackCfgs(int part, int loop);
int GetShopGiftPackMaxLoop(int part);   // the highest cycle that the player has unlocked, or 0
void GiftTimesReset(int part, int loop);

bool CheckGiftLock(const ShopGiftPackCfg& gift);   // true: it is available
int GetResidueNum(const ShopGiftPackCfg& gift);
void CountPurchase(const ShopGiftPackCfg& gift);

// Those that are available and not sold out.
std::vector<GiftStruct> GetEnableGiftsByType(EGiftType type);

}   // namespace GiftPackTool

}   // namespace game
