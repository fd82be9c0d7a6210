/*
 * Applies the rows of a buff to its mounter's attributes, shows and counts the damage, and undoes
 * recorded changes at the end. OnAdd either applies the buff at once or leaves it to the interval
 * ticks of BaseBuff; both ways lead through Execute to OnExecute, and from there to ApplyRow for
 * one row after another. Applied amounts go into the record that OnRevert works from, so a write
 * that bypassed it would not be taken back.
 */
#include "battle/entity/buff/AttrBuff.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/core/SkillType.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/AttributeChange.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/core/Log.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/XBuffCfg.h"

namespace game::battle {

namespace {

// The parrot's energy marks its buffs with its row's id. They come many at a time, and have a text of their own.
bool IsParrotEnergy(int skillInsId) {
    const SkillCfg* skill = AllRows<SkillCfg>().Find(skillInsId);
    return skill && ESkillType(skill->SkillType) == ESkillType::ParrotEnergy;
}

bool IsDefence(AttrType attribute) {
    return attribute == AttrType::HP || attribute == AttrType::ShieldHP || attribute == AttrType::ShieldNumb;
}

}   // namespace

// The damage bonus is taken once here, so later changes to it do not reach a running buff.
void AttrBuff::OnAdd() {
    _hurtAddtion = GetHurtAddition();
    if (CheckIntervals())
        IsActive = true;
    else
        Execute();
}

void AttrBuff::OnExecute() {
    if (!IsExecutable()) return;
    // Refused attempts, such as a failed Rate roll, do not use up one of the ApplyTimes, of which
    // 0 means no limit.
    ++_currApplyTimes;
    if (!DoRowsMatch()) {
        engine::Log(engine::LogLevel::Error, "Buff ID:", ID, " 属性buff的effectParam和helpParam长度不一致");
        return;
    }
    for (size_t index = 0; index < EffectRows().size(); ++index)
        if (!ApplyRow(index)) return;
}

void AttrBuff::OnRevert() {
    const bool isRetained = EBuffRemoveType(Config().RemoveTime) == EBuffRemoveType::WaveEnd && Attacker;
    // With an AttrRetainRate of 3000, a buff that ends with the wave takes back 0.7 of its change
    // and leaves 0.3. A negative rate counts as 0, or more would be taken back than was given.
    RevertAttribute(isRetained ? 1 - std::max(Attacker->GetAttValueF(AttrType::AttrRetainRate) / 10000.f, 0.f) : 1);
}

bool AttrBuff::IsExecutable() const {
    return BaseBuff::IsExecutable() && (Config().ApplyTimes == 0 || _currApplyTimes < Config().ApplyTimes);
}

// Rates are in ten-thousandths and add up: DmgInc 1000, BuffHurtAdd 500 and a Shield of 300 on the
// mounter give 0.1 + 0.05 - 0.03 = 0.12 if the others are 0.
float AttrBuff::GetHurtAddition() const {
    if (!Attacker) return 0;
    const auto rate = [](const CombatEntity* entity, AttrType type) { return entity->GetAttValueF(type) / 10000.f; };
    float addition = rate(Attacker, AttrType::DmgInc);
    if (Mounter->Type == EntityType::Monster) addition += rate(Attacker, AttrType::NormalMonsterDamage);
    if (Mounter->Type == EntityType::Boss) addition += rate(Attacker, AttrType::BossDamage);
    addition += rate(Attacker, AttrType::BuffHurtAdd);
    if (Attacker->Camp == ECamp::Player) {
        const PlayerEntity* player = Mounter->Battle->Entities().Player;
        addition += float(player ? player->Lv : 1) * rate(Attacker, AttrType::DmgByPlayerLV);
    }
    addition += rate(Mounter, AttrType::InjuredHurtRate);
    return addition - rate(Mounter, AttrType::Shield);
}

bool AttrBuff::ApplyRow(size_t index) {
    std::vector<int> drawn;
    // The row may point into drawn, which must therefore live as long as it. Being local, it
    // starts empty, so a RandomAttr row is drawn anew at each application.
    const CfgArray<int> row = CheckRandomParam(EffectRows()[index], drawn);
    const auto attribute = AttrType(row[AttrParamIndex::Key]);
    if (IsFrostResisted(attribute)) return false;

    const CfgArray<int> help = HelpRows().empty() ? CfgArray<int>() : HelpRows()[index];
    const auto result =
        XCommonTools::ChangeAttribute(Attacker, *Mounter, row, help, _hurtAddtion, BuffType(Config().BuffType));
    // Recorded even if the write has just removed the buff: Execute then calls OnRevert again to
    // take this amount back.
    ChangeOf(index, attribute).Amount += float(result.Applied);

    if (!IsParrotEnergy(SkillInsId)) ShowDamage(attribute, result.Type, result.Applied);
    if (IsDefence(attribute) && result.Amount < 0 && Mounter->IsMonster()) Mounter->ShowFlash();
    return !IsReverted();
}

void AttrBuff::ShowDamage(AttrType attrType, EHurtType hurtType, int value) {
    const auto show = [&](EHurtType type) {
        EffectManager* effects = EffectManager::Ins();
        if (effects && Mounter->Battle->IsDisplayer()) effects->ShowDamage(Mounter, value, type);
    };
    if (hurtType == EHurtType::Unbeatable || hurtType == EHurtType::ShieldNumb || hurtType == EHurtType::ShieldHP)
        return show(hurtType);
    if (attrType == AttrType::CritRate) return show(EHurtType::CritRate);
    if (attrType == AttrType::AtkSpeed) return show(EHurtType::AtkSpeed);
    if (attrType != AttrType::HP) return;

    // Life that a caster costs himself is neither shown nor counted as damage; a heal is shown but
    // not counted.
    if (value >= 0 || Attacker != Mounter) {
        show(hurtType);
        if (value < 0 && HeroStatisticsManager::Ins())
            HeroStatisticsManager::Ins()->UpdateDamage(Attacker->ID, -value, Attacker->Camp);
    }
    if (Mounter->IsMonster()) Mounter->Battle->Listener().UpdateMonsterHP(Mounter->Camp);
}

void SpecialBuff::OnExecute() {
    if (BuffEffectType(Config().EffectType) == BuffEffectType::ChangeStarLv) {
        if (Mounter->Type == EntityType::Boss) return;
        CombatEntity* successor = Mounter->ChangeStarLv(Config().EffectTypeParam[0][0]);
        if (!successor) return;
        Mounter = successor;
        // The buff must move before it applies: its changes then land on the successor, and Finish
        // looks for it in the component of the current Mounter.
        Mounter->BuffComponent->Adopt(shared_from_this());
    }
    AttrBuff::OnExecute();
}

}   // namespace game::battle
