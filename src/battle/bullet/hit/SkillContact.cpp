/*
 * Decides whether a contact counts for a skill. Entries go through OpposingEntity, which first
 * asks CanHit and then judges the touched object by its layer, while exits go through ReportExit,
 * which judges by the kind of entity and insists that the owner is present.
 */
#include "battle/bullet/hit/SkillContact.h"

#include "battle/core/LayerUtility.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/physics/Collider.h"

namespace game::battle::SkillContact {

bool CanHit(const BaseSkill* skill) { return skill && (skill->IsOwnerPresent() || !skill->Owner->IsMonster()); }

bool IsCrewLayer(const engine::Node& object) {
    const int layer = object.Layer();
    return layer == LayerUtility::HeroLayer() || layer == LayerUtility::PlayerLayer() ||
           layer == LayerUtility::PetLayer();
}

CombatEntity* OpposingEntity(const BaseSkill* skill, const engine::Collider& other) {
    if (!CanHit(skill)) return nullptr;
    const engine::Node& object = other.Object();
    // An owner who is neither a hero nor a monster has no opponents here, so his contacts give
    // null.
    const bool isOpposing = AsHero(skill->Owner) ? object.Layer() == LayerUtility::MonsterLayer()
                                                 : skill->Owner->IsMonster() && IsCrewLayer(object);
    return isOpposing ? MonoComponent::EntityOf(object) : nullptr;
}

// Exits also arrive while the battle is taken apart, when the owner may have been freed.
void ReportExit(BaseSkill* skill, const engine::Collider& other) {
    if (!skill || !skill->IsOwnerPresent()) return;
    CombatEntity* target = MonoComponent::EntityOf(other.Object());
    CombatEntity& owner = *skill->Owner;
    // Layers play no part in exits, so a body whose layer changed while it was inside is still
    // reported.
    if (target && ((AsHero(&owner) && target->IsMonster()) || (owner.IsMonster() && AsHero(target))))
        skill->OnCollisionLeave(owner, *target);
}

}   // namespace game::battle::SkillContact
