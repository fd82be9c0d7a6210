/*
 * Keeps bonuses on the mounter in step with the attributes that they follow. OnGet subscribes to
 * the change event of each help row's attribute; UpdateAttr then recomputes the rows that follow
 * it and writes only the difference from the recorded bonus. OnRevert ends the subscriptions and
 * takes the recorded bonuses back.
 */
#include "battle/entity/buff/VariableAttrBuff.h"

#include "battle/entity/AttributeChange.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/move/MoveComponent.h"
#include "engine/core/ScopedFlag.h"
#include "framework/ZaveDedi.h"
#include "tables/XBuffCfg.h"

namespace game::battle {

void VariableAttrBuff::OnGet() {
    PlayEffect();
    for (const CfgArray<int> help : HelpRows()) {
        const auto listened = AttrType(help[AttrParamIndex::Key]);
        const engine::EventName event = AttributeComponent::ChangeEvent(Mounter->InsID, listened);
        _listeners.push_back(ZaveDedi::StrEventMgr().Add(event, [this, listened](const engine::Args&) {
            // An update can remove the buff from its component, so this reference keeps it alive
            // until the handler is done.
            const auto held = shared_from_this();
            UpdateAttr(listened);
        }));
    }
}

void VariableAttrBuff::OnExecute() {
    for (const CfgArray<int> help : Config().HelpParam) UpdateAttr(AttrType(help[AttrParamIndex::Key]));
}

void VariableAttrBuff::OnRevert() {
    // Listening ends first, so that taking the bonus back does not call the handlers.
    for (engine::Subscription& listener : _listeners) listener.End();
    RevertAttribute(1);
}

void VariableAttrBuff::UpdateAttr(AttrType listenedAttrType) {
    // A row that follows the attribute it writes would otherwise never come to rest.
    if (_isUpdating || !IsExecutable() || !DoRowsMatch()) return;
    // Keeps one draw for each row, so a random attribute stays the same from update to update,
    // unlike in AttrBuff.
    _drawnRows.resize(HelpRows().size());
    for (size_t index = 0; index < HelpRows().size() && !IsReverted(); ++index) {
        if (AttrType(HelpRows()[index][AttrParamIndex::Key]) != listenedAttrType) continue;
        const CfgArray<int> row = CheckRandomParam(EffectRows()[index], _drawnRows[index]);
        const auto attribute = AttrType(row[AttrParamIndex::Key]);
        if (IsFrostResisted(attribute)) return;

        const float bonus = GetBonus(index, row);
        // The new total is recorded before the write, so a revert that the write sets off finds
        // the right amount. Going from 30 to 45 adds 15.
        const float old = std::exchange(ChangeOf(index, attribute).Amount, bonus);
        if (bonus == old) continue;
        const engine::ScopedFlag updating(_isUpdating);
        Mounter->AttrComponent->SetValue(attribute, {.Add = bonus - old});
    }
}

float VariableAttrBuff::GetBonus(size_t index, CfgArray<int> row) const {
    const CfgArray<int> help = HelpRows()[index];
    float bonus = 0;
    if (AttrType(help[AttrParamIndex::Key]) != AttrType::Speed)
        bonus = XCommonTools::GetAttrByParam(row, help, Attacker, Mounter);
    else if (Mounter->MoveComp)
        bonus = Mounter->MoveComp->GetSpeed();

    const CfgArray<CfgArray<int>> limits = Config().EffectTypeParam;
    if (index >= limits.size() || limits[index].size() != 2) return bonus;
    // The upper limit is applied last: with [0, 50], -5 becomes 0 and 70 becomes 50.
    return std::min(std::max(bonus, float(limits[index][0])), float(limits[index][1]));
}

}   // namespace game::battle
