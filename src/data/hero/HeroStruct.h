#pragma once

#include "data/hero/HeroData.h"
#include "engine/core/Enum.h"
#include "framework/define/ItemsStruct.h"
#include "framework/define/SystemDefine.h"

#include <memory>
#include <vector>

namespace game {

// What lists of heroes are sorted by first.
enum class ESortType { Quality, Level };

}   // namespace game

// What merging heroes is about.
namespace game::HeroStruct {

struct HeroDefine {
    static constexpr int MaxHeroCount = 8;
};

ENUM(TagType, Hero, ItemOrHero)

// What a place for a material asks for.
struct HeroMixTag {
    TagType Type{};
    int HeroCid = 0, Quality = 0, CampType = 0, Rarity = 0;

    bool operator==(const HeroMixTag&) const = default;
};

// A hero or item that may go into a merge.
struct HeroMixInfo {
    int Id = 0;   // its place among the candidates
    MixType Type{};
    std::shared_ptr<game::HeroData> HeroData;
    game::ItemsStruct ItemsStruct;
    std::vector<HeroMixTag> Tags;   // the places it can fill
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
