#include "battle/entity/attribute/PeripheryComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/PeripheryAttrTool.h"
#include "data/hero/HeroData.h"

namespace game::battle {

std::optional<AttributeValues> PeripheryComponent::FindAttributes(BattleContext& context, int ownerInsID,
                                                                  const HeroData& hero) {
    const Opponent* owner = context.GetOpponentDataByInsID(ownerInsID);
    // Also for the player's crew: a hero that a card has brought over from the other side keeps his own.
    const AttributeValues* stored = owner ? owner->AttributeComponentDict.Find(hero.Uid) : nullptr;
    if (stored) return *stored;
    if (ownerInsID == LocalPlayerInsID) {
        if (auto own = BattleHooks::Ins().GetHeroAttributes(hero.Uid, hero.Lv, context.Type)) return own;
    }
    if (!owner) return std::nullopt;
    // In a first battle the opponent's pool may lack a hero of his line-up.
    const LineUp& pool = owner->DressHeros;
    AttributeComponent component;
    PeripheryAttrTool::Recompute(
        component, PeripheryAttrTool::GetHeroEntries(hero, hero.Lv, PeripheryAttrTool::CollectSkillListIds(pool), pool,
                                                     context.Type));
    AttributeValues values;
    for (const AttributeValue& value : component.AttrSet.Attrs()) values.Set(int(value.Name()), value.CurValue());
    return values;
}

void PeripheryComponent::AddPeriphery2AttrComponent(const HeroData& hero) {
    const auto values = FindAttributes(Entity->Battle->Context, Entity->OwnerInsID, hero);
    if (!values) return;
    AttributeSet& attributes = Entity->AttrComponent->AttrSet;
    attributes.Clear();
    for (const auto& [id, value] : *values) attributes.AddValue({AttrType(id), value});
}

}   // namespace game::battle
