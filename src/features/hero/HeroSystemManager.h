#pragma once

#include "data/hero/HeroData.h"
#include "framework/define/ItemsStruct.h"
#include "framework/manager/BaseManager.h"

#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {

// The roster: the heroes that the player owns, and how new ones join it. Lists hold only the heroes whose row is marked
// IsShow, in the order in which they joined. The rules that change nothing are in data/hero/HeroTool.h.
class HeroSystemManager final : public BaseManager<HeroSystemManager> {
public:
    // Makes a new record, also if the player owns such a hero. `isInit`: he is one of the start heroes, so no event is
    // sent.
    HeroData& CreateHero(int cid, bool isInit);
    void AddHero(std::shared_ptr<HeroData> hero);

    // These return null if there is no such hero.
    std::shared_ptr<HeroData> GetHero(std::string_view uid) const;
    HeroData* FindHeroDataByCid(int cid) const;   // also one that isn't shown
    HeroData* GetHeroByCid(int cid) const;

    HeroList GetAllUnlockedHeros(EFilterType filterType = EFilterType::All, bool excludeDressed = false) const;
    std::vector<const HeroCfg*> GetAllLockedHeros(EFilterType filterType = EFilterType::All) const;
    HeroList GetDressedHero(EFilterType campType = EFilterType::All) const;

    // The items that stand for a hero: his card, and the chips that one card is worth. All 0 for an unknown hero.
    struct ExchangeItems {
        int CardId = 0, ChipId = 0, ChipCount = 0;
    };
    static ExchangeItems GetHeroExchangeItemId(int cid);
    // Turns hero cards into the hero, and the rest of them into his chips. Returns true if the hero is new. With
    // `simulate` nothing changes.
    bool CardExchange(int cardId, int num, bool simulate);

    // Call this after changing a HeroData in place.
    void SaveData();

    // Nothing in the game calls these yet.

    // The line-up keeps his slot; code that reads it skips heroes who don't exist.
    void RemoveHero(std::string_view uid);
    void RemoveHero(const std::shared_ptr<HeroData>& hero);

    // One owned compose material for each of these ids that the player has.
    std::vector<ItemsStruct> GetMixMaterItems(std::span<const int> itemIds) const;
};

}   // namespace game
