#pragma once

#include "data/hero/HeroData.h"
#include "framework/manager/BaseManager.h"

#include <memory>
#include <string>
#include <string_view>

namespace game {

struct HeroCfg;

// The crew: the heroes that the player owns, and how new ones join it.
class HeroSystemManager final : public BaseManager<HeroSystemManager> {
public:
    // A new one of this kind, also when the player has one. `isInit`: part of the first crew, nobody is told.
    HeroData& CreateHero(int cid, bool isInit);

    HeroData* GetHero(std::string_view uid) const;
    HeroData* FindHeroDataByCid(int cid) const;   // the first one of its kind

    static const HeroCfg* FindHeroCfgByCardId(int cardId);
    static const HeroCfg* FindHeroCfgByChipId(int chipId);

    // Turns hero cards into the hero; those that are too many become chips for him. True for a new hero. `simulate`
    // only asks.
    bool CardExchange(int cardId, int num, bool simulate);

    // The hero of these chips is in the crew, or may join it at the player's rank.
    bool IsChipAvailable(int chipId) const;
};

}   // namespace game
