#pragma once

#include "data/player/PlayerExp.h"
#include "engine/core/Task.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "framework/manager/BaseManager.h"

#include <string_view>
#include <utility>
#include <vector>

namespace game {

struct ItemsCfg;

// The player's purse and store-room: every item that is gained or spent goes through here. Gold, diamonds, tickets and
// experience are items as well, see GameConfig::ItemId.
//
// The reason of a change is a text of the statistics, such as "MailReceive"; without one, gold and diamonds are not
// reported.
class SimDataManager final : public BaseManager<SimDataManager>, public PlayerExp {
public:
    void Init() override;

    int GetResItemNum(int itemsID) const;
    std::vector<ItemsStruct> GetAllItems() const;   // all that the player has
    // Those of one ItemsCfg::Type. Items that don't stack come one by one.
    std::vector<ItemsStruct> GetSingleItemByType(int type) const;
    // The first item of the table, none if there is no such.
    const ItemsCfg* GetItemsByTypeAndTypeParAndQuality(int type, int typePar, int quality) const;

    // Gains an item or, with a negative number, spends it; gives the new count. Ask before whether there are enough: a
    // change that takes more than there is changes nothing. With `isFly` icons fly from `uiPos` to where the item is
    // kept, and the counters on the screen change when they arrive. Some items turn into something else and are not
    // counted: the answer is 0 then.
    int ChangeResItemNum(int itemsID, int num, std::string_view reason, bool isFly = false, engine::Vector2 uiPos = {},
                         bool isUpSpring = false, bool isShowSeniorReward = false);

    void AddResItemList(const std::vector<ItemsStruct>& resList, std::string_view reason, bool isFly = false,
                        engine::Vector2 pos = {}, bool isUpSpring = false, bool isShowSeniorReward = false);
    // Also tells what was there of each, and what was missing.
    using HeldAndMissing = std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>>;
    HeldAndMissing ConsumeResItemList(const std::vector<ItemsStruct>& resList, std::string_view reason);

    // False, and nothing changes, when there are too few.
    bool TicketChanged(int num, std::string_view reason);
    // Changes a count and tells nobody.
    void ChangeTowerBoxNum(int id, int num, std::string_view reason);

    // Notes of the player.
    bool HasSkipFacebook() const;
    void SetSkipFacebook();
    bool HasSendFeedback() const;
    void SetSendFeedback();

    // For developers: deletes everything that the player has, here and on the server, and ends the game.
    engine::Task<> CleanAllData();

private:
    struct Change;

    int OpenBags(const ItemsCfg& bag, const Change& change);
    int OpenBag(const ItemsCfg& bag, Change change);
    int Apply(const Change& change);
    int Gain(const Change& change);
    int Spend(const Change& change);
};

}   // namespace game
