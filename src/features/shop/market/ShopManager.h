#pragma once

#include "data/blocks/ShopData.h"
#include "framework/define/ItemsStruct.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/hero/ChipLabel.h"

#include <vector>

namespace game {

struct HeroCfg;
struct ShopResourceCfg;

// The columns ShopType and ResourceType of ShopResourceCfg.
enum class ShopResType { Diamond = 1, Gold, Key, Chest };
enum class EShopPayType { Pay = 1, Res, AD };

// What a hero box was opened with.
enum class BoxCurrency { Video = 1, Keys };

// What openings of a hero box gave. Heroes is empty unless each of the rewards is a card or chips.
struct BoxResults {
    std::vector<ItemsStruct> Rewards = {};
    std::vector<ShopPopItem> Heroes = {};
};

// The heroes of one quality that a box can hold.
struct BoxPoolShow {
    int Quality = 0;
    bool IsS = false;   // the heroes of the top rarity
    std::vector<const HeroCfg*> ShowList = {};
};

// The shop's daily goods and its hero boxes, with their daily limits, guarantees and video cool-downs. Prices are
// charged by ShopPurchases.
class ShopManager final : public BaseManager<ShopManager> {
public:
    void Init() override;
    void EnterScene(BaseScene*) override;
    void OnDailyChange() override { ShopDataDailyReset(); }

    // Rolls new goods and gifts, and refills the boxes' daily limits.
    void ShopDataDailyReset();
    const ShopData::Goods& GetDailyShopGoods(EDailyShopType type) const;
    void BuyGoods(int index, EDailyShopType type);   // counts one purchase
    bool GetShopLockType(int shopType) const;        // true: the player's rank has unlocked it
    bool IsShowShopRedDot() const;

    static std::vector<const ShopResourceCfg*> GetCfgByType(ShopResType type);
    std::vector<const ShopResourceCfg*> GetUnlocked(ShopResType type) const;   // those that the player can buy
    // The gold that a row sells. With null, uses the row whose price is a video; if there is none, logs an error and
    // returns 0.
    static int GetGoldShopNum(const ShopResourceCfg* cfg);

    // The rest is in ShopBoxes.cpp.
    int GetBoxTimes(TreasureBoxType type) const;   // openings left today
    // For each guarantee, the number of openings until its reward is certain.
    std::vector<int> GetLeastTimes(TreasureBoxType type) const;
    int64_t GetAdWaitSeconds(TreasureBoxType type) const;
    bool IsAdReady(TreasureBoxType type) const { return GetAdWaitSeconds(type) < 0; }
    bool IsAnyAdReady() const;

    // Draws, grants and counts the openings, and returns what they gave. The caller has taken the price.
    BoxResults OpenTreasureBoxes(TreasureBoxType type, int times, BoxCurrency currency);
    // The best group comes first.
    std::vector<BoxPoolShow> GetBoxPools(TreasureBoxType type) const;

private:
    void RepairAdTimes();
    void AlignBoxesWithTable();
    int GetPool(const ShopBoxCfg& box) const;
    void UpdateLeast(const ShopBoxCfg& box, int drawnId);
};

}   // namespace game
