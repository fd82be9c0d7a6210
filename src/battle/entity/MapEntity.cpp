/*
 * Sets up a pooled map object once in OnInit and then starts and ends its lives with OnActive and
 * OnRelease. Components persist between lives, while the row, scale, skills and position are set
 * anew.
 */
#include "battle/entity/MapEntity.h"

#include "battle/entity/SkillHolder.h"
#include "battle/entity/anim/MapEntityAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/display/ModelComponents.h"
#include "engine/scene/Node.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

MapEntity::MapEntity(BaseBattle& battle) : CombatEntity(EntityType::MapEntity, battle) {}

void MapEntity::OnInit(engine::Node& object, const XMonsterCfg& config) {
    Config = &config;
    ID = config.ID;
    InitComponents(object);
    AnimatorComp = AnimatorComponent = &AddComponent<MapEntityAnimatorComponent>();
    SkillComponent->AddSkillAI(ESkillAI::MapEntity);
    AddComponent<FeedbackPlayComponent>();
}

void MapEntity::OnActive(const XMonsterCfg& config, engine::Vector3 position) {
    // A reused object may get another row of the same name, so what OnInit stored is replaced
    // before the scale and skills are read.
    Config = &config;
    ID = config.ID;
    CombatEntity::OnActive();
    EntityObj->SetLocalScale({Config->Scale, Config->Scale, 1});
    for (const int skillID : Config->SkillID) SkillComponent->AddSkill(skillID, false);
    IsActive = true;
    EntityObj->SetPosition(position);
}

void MapEntity::OnRelease() {
    // Fighting stops before the attributes are reset. Config is kept, as the pool key is read from
    // it afterwards.
    StopFighting();
    AttrComponent->Reset();
    CombatEntity::OnRelease();
}

}   // namespace game::battle
