#pragma once

#include "data/player/PlayerExp.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "framework/manager/BaseManager.h"

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

struct ItemsCfg;

// How a gain is shown. By default it isn't.
struct GainDisplay {
    // Icons fly from this point of the UI to where the item is kept, and the counters change when they arrive.
    std::optional<engine::Vector2> FlyFrom = {};
    bool IsUpSpring = false;           // the icons burst apart first
    bool IsShowSeniorReward = false;   // a new hero is presented on the whole screen
};

// The player's inventory and wallet: every item is gained or spent through here. Gold, diamonds, tickets and experience
// are items too, see GameConfig::ItemId.
//
// `reason` names the cause for the analytics, such as "MailReceive". Without one, gold and diamonds are not reported.
class SimDataManager final : public BaseManager<SimDataManager>, public PlayerExp {
public:
    SimDataManager();
    ~SimDataManager() override;

    void Init() override;

    int GetResItemNum(int itemsID) const;
    std::vector<ItemsStruct> GetAllItems() const;   // all that the player has

    // Gains an item or, with a negative number, spends it, and returns the new count. Spending more than the player
    // holds changes nothing, so use TrySpend for prices. Items that turn into something else are not counted and return
    // 0.
    int ChangeResItemNum(int itemsID, int num, std::string_view reason, const GainDisplay& display = {});

    bool CanAfford(const std::vector<ItemsStruct>& costs) const;
    // Takes the whole price and returns true, or takes nothing.
    [[nodiscard]] bool TrySpend(const std::vector<ItemsStruct>& costs, std::string_view reason);
    [[nodiscard]] bool TrySpend(int itemsID, int num, std::string_view reason);

    // Spends each item that is held in full. Returns how much of each was held, and how much was missing.
    using HeldAndMissing = std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>>;
    HeldAndMissing ConsumeResItemList(const std::vector<ItemsStruct>& resList, std::string_view reason);

    // Gains tickets or, with a negative number, spends them. Returns false, and changes nothing, if there are too few.
    bool TicketChanged(int num, std::string_view reason);

    // Nothing in the game calls these yet.

    // Those of one ItemsCfg::Type. Items that don't stack come one by one.
    std::vector<ItemsStruct> GetSingleItemByType(int type) const;
    // Returns the first such item of the table, or null.
    const ItemsCfg* GetItemsByTypeAndTypeParAndQuality(int type, int typePar, int quality) const;
    void AddResItemList(const std::vector<ItemsStruct>& resList, std::string_view reason,
                        const GainDisplay& display = {});
    void ChangeTowerBoxNum(int id, int num, std::string_view reason);   // sends no events

private:
    struct Change;

    int OpenBags(const ItemsCfg& bag, const Change& change);
    int OpenBag(const ItemsCfg& bag, Change change);
    int Apply(const Change& change);
    int Gain(const Change& change);
    int Spend(const Change& change);
};

}   // namespace game
