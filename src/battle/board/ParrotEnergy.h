#pragma once

namespace game::battle {

class HeroEntity;
class SkillSelectionManager;

// A side whose line-up has the parrot gains energy from merges. At each threshold its parrots get a new glow and the
// side gets a row of SkillList.csv. Global.csv holds the numbers:
//
//     ParrotEnergyRule     parrot's hero id; energy for each gain
//     ParrotEnergyAdd      rows of: required leader or 0; 0 any merge, 1 a hero, 2 a race; its id; chance of 10,000
//     ParrotEnergyEffect   rows of: threshold; effect id; SkillList id or 0. The last threshold is full energy
namespace ParrotEnergy {

void OnHeroCombine(SkillSelectionManager& cards, const HeroEntity& merged);
// Shows the side's energy on a new hero, if he is the parrot.
void OnParrotCreate(HeroEntity& hero);

}   // namespace ParrotEnergy

}   // namespace game::battle
