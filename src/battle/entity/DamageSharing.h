#pragma once

namespace game::battle {

class CombatEntity;
class MonsterEntity;

// Splits a hit evenly among the living monsters of the target's camp that carry a share buff. Hurts the others and
// returns the target's own share, which the caller applies. Returns the whole damage if the target shares nothing.
int ShareDamage(CombatEntity* attacker, MonsterEntity& target, int damage);

}   // namespace game::battle
