#pragma once

#include "data/hero/HeroData.h"
#include "data/record/DataBlock.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

// The heroes that the player owns.
class HeroSystemData : public DataBlock {
public:
    HeroSystemData();
    Property<engine::OrderedMap<std::string, std::shared_ptr<HeroData>>> AllHeros{this, "AllHeros"};   // by Uid
    Property<int> CardGroupId{this, "CardGroupId"};                          // the current line-up
    Property<std::vector<int>> HeroBondRedShows{this, "HeroBondRedShows"};   // camps whose bonds were looked at

    // The first hero of this kind in roster order, or null.
    HeroData* FindByCid(int cid) const;
    // The heroes whose row exists and is marked IsShow, in roster order. All lists that players see are made from it.
    HeroList ShownHeros() const;

    bool OnCompatible(const engine::Json& stored, int oldVer) override;
};

}   // namespace game
