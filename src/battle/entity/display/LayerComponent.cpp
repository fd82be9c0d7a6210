#include "battle/entity/display/LayerComponent.h"

#include "battle/core/LayerUtility.h"
#include "battle/entity/CombatEntity.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace game::battle {

void LayerComponent::OnInit() {
    engine::Node& object = *Entity->EntityObj;
    if (Entity->Type == EntityType::HERO) object.SetLayer(LayerUtility::HeroLayer());
    if (Entity->Type == EntityType::Captain) object.SetLayer(LayerUtility::PlayerLayer());
    if (Entity->IsMonster()) object.SetLayer(LayerUtility::MonsterLayer());

    auto* renderer = object.Get<engine::Renderer>();
    if (!renderer) return;
    renderer->Layer = engine::SortingLayer("Combat");
    if (auto* group = object.Get<engine::SortingGroup>()) group->Layer = renderer->Layer;
}

}   // namespace game::battle
