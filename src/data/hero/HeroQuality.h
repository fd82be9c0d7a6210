#pragma once

namespace game {

// Values of HeroCfg::Quality. Only a legendary hero can lead his camp.
namespace HeroQuality {
inline constexpr int Rare = 3, Epic = 4, Legendary = 5;
}

inline constexpr int TopRarity = 100;   // the one Rarity with a sign of its own
inline constexpr int MaxHeroStar = 5;

}   // namespace game
