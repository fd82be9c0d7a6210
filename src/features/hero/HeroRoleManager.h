#pragma once

#include "data/hero/HeroData.h"
#include "engine/core/event/Subscription.h"
#include "framework/manager/BaseManager.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// The line-up: which hero stands in which slot. Pirates take slots 0 to 3, sea monsters 4 to 7, and the captain slot
// 100. The slots are stored in the heroes' own records; this manager keeps the map from slot to hero.
class HeroRoleManager final : public BaseManager<HeroRoleManager> {
public:
    static constexpr int SlotCount = 8, OcationCaptain = 100;
    // A hero of the top quality leads his camp from one of these slots.
    static constexpr int LeaderSlots[] = {0, 4};

    // Gives a new player the start heroes, and a captain to a player who owns none.
    void Init() override;
    void RefreshHeroRoleData();   // from the heroes' records

    // The hero who had the slot leaves the line-up. Returns false, with a log line, for an unknown slot or hero.
    bool EquipHero(std::string_view uid, int location);
    void UnloadHero(std::string_view uid);
    // Two deployed heroes trade slots. If only one is deployed, the other takes his slot.
    void ExchangeHeroIndex(std::string_view heroUid1, std::string_view heroUid2);

    // The occupied slots only, in the order of their numbers.
    engine::OrderedMap<int, std::shared_ptr<HeroData>> GetAllHeroWithLocation() const;
    HeroList GetLineUp() const { return GetAllHeroWithLocation().Values(); }
    std::shared_ptr<HeroData> GetHeroDataWithCid(int cid) const;   // null if he isn't deployed

    // Nothing in the game calls these yet.

    // All slots; an empty one has an empty uid.
    const engine::OrderedMap<int, std::string>& GetAllHeroUidWithLocation() const { return _roleDatas; }
    std::vector<int> GetHeroCidAndLvList() const;   // id, level, id, level, …

private:
    void GiveStartHeros();
    void ActivateLeaders();
    void Vacate(HeroData& hero);

    engine::OrderedMap<int, std::string> _roleDatas;
    engine::Subscription _leaderUnlock;
};

}   // namespace game
