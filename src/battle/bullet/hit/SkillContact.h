#pragma once

namespace engine {
class Collider;
class Node;
}   // namespace engine

namespace game::battle {

class BaseSkill;
class CombatEntity;

// The rules that all hit objects share for turning a contact into a skill's hit.
namespace SkillContact {

// The shots of a pirate who has merged still hit. A released monster may be somebody else by now.
bool CanHit(const BaseSkill* skill);
// Returns true for the layers of pirates and pets.
bool IsCrewLayer(const engine::Node& object);
// Returns the collider's entity if its layer is one that the skill's owner fights, or null. Camps are not compared.
CombatEntity* OpposingEntity(const BaseSkill* skill, const engine::Collider& other);
// Tells the skill that a pirate has left a monster's area, or a monster a pirate's.
void ReportExit(BaseSkill* skill, const engine::Collider& other);

}   // namespace SkillContact
}   // namespace game::battle
