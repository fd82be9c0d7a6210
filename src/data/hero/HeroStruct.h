#pragma once

#include "data/hero/HeroData.h"
#include "engine/core/value/Enum.h"
#include "framework/define/ItemsStruct.h"
#include "framework/define/SystemDefine.h"

#include <memory>
#include <vector>

namespace game {

// The first sort key of hero lists.
enum class ESortType { Quality, Level };

}   // namespace game

// Types for merging heroes.
namespace game::HeroStruct {

struct HeroDefine {
    static constexpr int MaxHeroCount = 8;
};

ENUM(TagType, Hero, ItemOrHero)

// The requirement of one material slot.
struct HeroMixTag {
    TagType Type{};
    int HeroCid = 0, Quality = 0, CampType = 0, Rarity = 0;

    bool operator==(const HeroMixTag&) const = default;
};

// A hero or item that may go into a merge.
struct HeroMixInfo {
    int Id = 0;   // its index among the candidates
    MixType Type{};
    std::shared_ptr<game::HeroData> HeroData;
    game::ItemsStruct ItemsStruct;
    std::vector<HeroMixTag> Tags;   // the slots it can fill
    HeroMixTag ChooseTags;          // the one it was chosen for
    bool HasMaterial = false, IsRed = false, IsMaterial = false;

    bool operator==(const HeroMixInfo& other) const { return Id == other.Id; }
};

// A material that comes back.
struct HeroProp {
    MixType Type{};
    const HeroCfg* Hero = nullptr;
    const ItemsCfg* Items = nullptr;
    int Num = 0;
};

}   // namespace game::HeroStruct
