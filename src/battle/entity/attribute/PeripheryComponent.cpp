#include "battle/entity/attribute/PeripheryComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/PeripheryAttrTool.h"
#include "data/hero/HeroData.h"

namespace game::battle {

namespace {

std::optional<AttributeValues> FindAttributes(BattleContext& context, int ownerInsID, const HeroData& hero) {
    if (ownerInsID == LocalPlayerInsID) {
        if (auto own = BattleHooks::Ins().GetHeroAttributes(hero.Uid, hero.Lv, context.Type)) return own;
    }
    const Opponent* owner = context.GetOpponentDataByInsID(ownerInsID);
    if (!owner) return std::nullopt;
    if (const AttributeValues* stored = owner->AttributeComponentDict.Find(hero.Uid)) return *stored;
    // A hero that a card has brought over from the other side.
    const LineUp& pool = owner->DressHeros;
    AttributeComponent component;
    PeripheryAttrTool::Recompute(
        component, PeripheryAttrTool::GetHeroEntries(hero, hero.Lv, PeripheryAttrTool::CollectSkillListIds(pool), pool,
                                                     context.Type));
    AttributeValues values;
    for (const AttributeValue& value : component.AttrSet.Attrs()) values.Set(int(value.Name()), value.CurValue());
    return values;
}

}   // namespace

void PeripheryComponent::AddPeriphery2AttrComponent(const HeroData& hero) {
    const auto values = FindAttributes(Entity->Battle->Context, Entity->OwnerInsID, hero);
    if (!values) return;
    AttributeSet& attributes = Entity->AttrComponent->AttrSet;
    attributes.Clear();
    for (const auto& [id, value] : *values) attributes.AddValue({AttrType(id), value});
}

}   // namespace game::battle
