/*
 * Holds an entity's buffs in one list and passes ticks and events on to them. AddBuff checks
 * resistance and the stacking rule, has BuffFactory build the buff, then stores and starts it;
 * RemoveBuff empties its slot and reverts it. A visited buff can add or remove others, so
 * ForEachBuff lets emptied slots stay as null until the outermost walk ends. Code that reads
 * _buffs directly must skip those nulls.
 */
#include "battle/entity/buff/BuffComponent.h"

#include "battle/core/BattleProbe.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/buff/BuffFactory.h"
#include "framework/log/Debugger.h"
#include "framework/table/Rows.h"
#include "tables/XBuffCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

bool IsShare(const XBuffCfg& config) { return BuffType(config.BuffType) == BuffType::ShareDamageBuff; }

}   // namespace

// Skips buffs that are removed meanwhile, and leaves those that are added for the next walk.
template <class Visit>
void BuffComponent::ForEachBuff(Visit visit) {
    if (_buffs.empty()) return;
    // The destructor tidies up however the walk ends. Erasing while an outer walk is still counted
    // would shift the entries under its index.
    struct Walk {
        BuffComponent& Buffs;
        ~Walk() {
            if (--Buffs._walks == 0) std::erase(Buffs._buffs, nullptr);
        }
    } walk{*this};
    ++_walks;
    // The count is taken once and entries are reached by index, as an added buff can reallocate
    // the list. The copied pointer keeps a buff alive that removes itself during its visit.
    for (size_t index = 0, count = _buffs.size(); index < count; ++index)
        if (const std::shared_ptr<BaseBuff> buff = _buffs[index]) visit(*buff);
}

template <class Test>
BuffComponent::BuffList BuffComponent::BuffsWhere(Test test) const {
    BuffList found;
    for (const auto& buff : _buffs)
        if (buff && test(buff->Config())) found.push_back(buff);
    return found;
}

void BuffComponent::OnFixedUpdate() {
    ForEachBuff([](BaseBuff& buff) { buff.OnFixedUpdate(); });
}

// A retired hero keeps his attributes for the shots that he has in the air. Only the pooled effects must leave his
// object, which is about to be destroyed.
void BuffComponent::OnRelease() {
    ForEachBuff([](BaseBuff& buff) { buff.StopEffect(); });
    std::ranges::fill(_buffs, nullptr);
}

void BuffComponent::AddBuff(int buffID, CombatEntity* target, CombatEntity* attacker, int skillInsId) {
    const XBuffCfg* config = FindRow<XBuffCfg>(buffID);
    // MakeRoom comes last because Replace already removes the old copies there; a buff refused by
    // resistance must not cost the entity the one it has.
    if (!config || !target || !CanAddBuff(*config) || !MakeRoom(*config, *target)) return;
    const std::shared_ptr<BaseBuff> buff = BuffFactory::GenBuff(*config, *target, attacker, skillInsId);
    if (!buff) return;
    BattleProbe::Ins().BuffAdded(buffID);
    buff->OnGet();
    // Stored before OnAdd, which may apply the buff at once: if that ends it, RemoveBuff has to
    // find its slot.
    _buffs.push_back(buff);
    buff->OnAdd();
    if (IsShare(*config) && EffectManager::Ins()) EffectManager::Ins()->AddShareLink(*Entity, config->DisplayEffect);
}

void BuffComponent::Adopt(std::shared_ptr<BaseBuff> buff) {
    // A second entry for the same buff would tick it twice per step.
    if (!std::ranges::count(_buffs, buff)) _buffs.push_back(std::move(buff));
}

void BuffComponent::RemoveBuff(BaseBuff* buff) {
    if (!buff) {
        Debugger::Log(LogKey::LA, "RemoveBuff:buff==null");
        return;
    }
    // The list may hold the last reference, so this one keeps the buff alive through Revert. The
    // slot is emptied first, so that what the reverting sets off no longer counts or visits it.
    const std::shared_ptr<BaseBuff> held = buff->shared_from_this();
    std::ranges::replace(_buffs, held, nullptr);
    held->Revert();
}

void BuffComponent::RemoveBuffByID(int id) {
    ForEachBuff([&](BaseBuff& buff) {
        if (buff.ID == id) RemoveBuff(&buff);
    });
}

void BuffComponent::RemoveBuffBySkillId(int buffId, int skillInsId) {
    ForEachBuff([&](BaseBuff& buff) {
        if (buff.ID == buffId && buff.SkillInsId == skillInsId) RemoveBuff(&buff);
    });
}

void BuffComponent::CheckRemove(EBuffRemoveType removeType, int attrType, int value) {
    ForEachBuff([&](BaseBuff& buff) { buff.CheckRemove(removeType, attrType, value); });
}

void BuffComponent::ClearDeathBuffs() {
    ForEachBuff([&](BaseBuff& buff) {
        if (EBuffDeathRemoveType(buff.Config().DeathRemove) == EBuffDeathRemoveType::DeathRemove) RemoveBuff(&buff);
    });
}

void BuffComponent::ClearBuffs() {
    // Twice: taking a buff back can set off a passive skill that adds another.
    for (int pass = 0; pass < 2; ++pass) ForEachBuff([&](BaseBuff& buff) { RemoveBuff(&buff); });
}

BuffComponent::BuffList BuffComponent::GetBuffsByRemoveType(EBuffRemoveType removeType) const {
    return BuffsWhere([&](const XBuffCfg& config) { return EBuffRemoveType(config.RemoveTime) == removeType; });
}

int BuffComponent::CountBuffs(int id) const {
    return int(std::ranges::count_if(_buffs, [&](const auto& buff) { return buff && buff->ID == id; }));
}

bool BuffComponent::CheckShareBuff() const {
    return std::ranges::any_of(_buffs, [](const auto& buff) { return buff && IsShare(buff->Config()); });
}

BuffComponent::BuffList BuffComponent::GetAllBuffs() const {
    return BuffsWhere([](const XBuffCfg&) { return true; });
}

BuffComponent::BuffList BuffComponent::GetBuffByID(int cfgID) const {
    return BuffsWhere([&](const XBuffCfg& config) { return config.ID == cfgID; });
}

BuffComponent::BuffList BuffComponent::GetBuffsByBuffType(BuffType buffType) const {
    return BuffsWhere([&](const XBuffCfg& config) { return BuffType(config.BuffType) == buffType; });
}

// Who resists frost refuses the whole buff, also if freezing is only one of its rows.
bool BuffComponent::CanAddBuff(const XBuffCfg& buffCfg) const {
    // Looks at the plain row; freezing that comes from the caster's side row or a random draw is
    // left to IsFrostResisted when the row applies.
    const auto freezes = [](CfgArray<int> row) { return !row.empty() && AttrType(row[0]) == AttrType::Frozen; };
    return std::ranges::none_of(buffCfg.EffectParam, freezes) || Entity->GetAttValue(AttrType::FrozenResist) <= 0;
}

// Applies the stacking rule, and returns whether another copy may be added.
bool BuffComponent::MakeRoom(const XBuffCfg& buffCfg, const CombatEntity& target) {
    switch (BuffOverlayType(buffCfg.OverlayType)) {
        case BuffOverlayType::Only:
            return target.IsActive && CountBuffs(buffCfg.ID) == 0;
        case BuffOverlayType::CoExist:
            // With an OverlayNum of 3, a third copy goes in and a fourth is refused.
            return target.IsActive && CountBuffs(buffCfg.ID) < buffCfg.OverlayNum;
        case BuffOverlayType::Replace:
            // The old copies' changes are reverted before the new buff is built, and its time
            // starts afresh.
            RemoveBuffByID(buffCfg.ID);
            return true;
    }
    Debugger::LogError(LogKey::DEFAULT, "Invalid buffInfo.OverlayType:", buffCfg.OverlayType, " buffID:", buffCfg.ID);
    return false;
}

}   // namespace game::battle
