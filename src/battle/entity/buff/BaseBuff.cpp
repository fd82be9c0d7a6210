/*
 * Runs the life of a buff: it counts time in fixed steps, applies the buff at its intervals and
 * removes it on the event that its row names. Subclasses fill in OnExecute and OnRevert, while
 * Execute and Revert around them set IsActive and the reverted flag. A removal goes from
 * CheckRemove through Finish to the mounter's BuffComponent, which calls Revert. RevertAttribute
 * works from the changes recorded through ChangeOf.
 */
#include "battle/entity/buff/BaseBuff.h"

#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/RandomAttr.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneLoad.h"
#include "framework/define/CommonConfig.h"
#include "tables/XBuffCfg.h"

#include <limits>

namespace game::battle {

namespace {

constexpr int stepMs = 20;

const XBuffCfg& SideRowOf(const XBuffCfg& config, const CombatEntity* caster) {
    const XBuffCfg* row = caster ? caster->Battle->Cards().Rows.Buff(caster->OwnerInsID, config.ID) : nullptr;
    return row ? *row : config;
}

}   // namespace

// The duration is worked out here from the caster's state and then stays fixed. It reads members
// declared before it, so the order of declaration matters.
BaseBuff::BaseBuff(const XBuffCfg& config, CombatEntity& mounter, CombatEntity* attacker, int skillInsId)
    : InsID(engine::NewId()),
      ID(config.ID),
      SkillInsId(skillInsId),
      Attacker(attacker),
      Mounter(&mounter),
      _config(config),
      _sideConfig(SideRowOf(config, attacker)),
      _durationMs(GetDurationMs()),
      _intervalMs(config.Interval) {
    _changeValue.reserve(config.EffectParam.size());
}

BaseBuff::~BaseBuff() = default;

void BaseBuff::OnFixedUpdate() {
    if (!IsActive) return;
    // Applying comes before the check for age: with a life of 3000 and an interval of 1000, the
    // third application still happens in the step that ends the buff.
    if (_intervalMs > 0) {
        _sinceApplicationMs += stepMs;
        if (_sinceApplicationMs >= _intervalMs) {
            _sinceApplicationMs = 0;
            Execute();
        }
    }
    _ageMs = engine::ClampToInt(int64_t(_ageMs) + stepMs);
    // Ends only a buff whose RemoveTime is TimeOver; others run on past their duration.
    if (float(_ageMs) >= _durationMs) CheckRemove(EBuffRemoveType::TimeOver, 0, 0);
}

void BaseBuff::CheckRemove(EBuffRemoveType removeType, int attrType, int value) {
    if (removeType != EBuffRemoveType(_config.RemoveTime)) return;
    if (removeType == EBuffRemoveType::AttributeChange && !IsArriveAt(attrType, value)) return;
    Finish();
}

void BaseBuff::Finish() { Mounter->BuffComponent->RemoveBuff(this); }

void BaseBuff::Revert() {
    // Set before OnRevert, so that whatever its writes set off already finds the buff ended and
    // IsExecutable refuses.
    _isReverted = true;
    IsActive = false;
    OnRevert();
    StopEffect();
}

void BaseBuff::StopEffect() {
    if (_effectNode) _effectNode->Stop();
    _effectNode = nullptr;
}

void BaseBuff::Execute() {
    if (engine::ActiveScene() == CommonConfig::SceneConfig::SimSceneName) return;
    OnExecute();
    if (_isReverted)
        OnRevert();   // its own write removed it before that change was recorded
    else
        IsActive = true;
}

// A call that gets as far as a Rate of 0 or more draws a random number, so asking twice rolls
// twice. 2500 lets about a quarter through.
bool BaseBuff::IsExecutable() const {
    if (!Attacker) {
        engine::Log(engine::LogLevel::Log, "Attacker or Mounter is null:", ID);
        return false;
    }
    if (_isReverted || !Mounter->IsActive) return false;
    if (_config.Rate >= 0 && engine::SharedRandom().Range(0, 10001) >= _config.Rate) return false;
    return Mounter->GetAttValue(AttrType::HP) > 0;
}

CfgArray<CfgArray<int>> BaseBuff::EffectRows() const {
    return _sideConfig.EffectParam.empty() ? _config.EffectParam : _sideConfig.EffectParam;
}

CfgArray<CfgArray<int>> BaseBuff::HelpRows() const { return _sideConfig.HelpParam; }

bool BaseBuff::DoRowsMatch() const { return HelpRows().empty() || HelpRows().size() == EffectRows().size(); }

CfgArray<int> BaseBuff::CheckRandomParam(CfgArray<int> row, std::vector<int>& drawn) const {
    if (AttrType(row[AttrParamIndex::Key]) != AttrType::RandomAttr) return row;
    // A row already in drawn is used again, so the caller decides how long a draw lasts by keeping
    // or dropping it.
    if (drawn.empty()) drawn = OnRandomAttr(Attacker->AttrComponent, row);
    return std::span<const int>(drawn);
}

bool BaseBuff::IsFrostResisted(AttrType attribute) const {
    return attribute == AttrType::Frozen && Mounter->GetAttValue(AttrType::FrozenResist) != 0;
}

// Repeated applications add up in one entry: three times -10 by the same row is one -30. The
// reference holds only until the next new entry.
BaseBuff::Change& BaseBuff::ChangeOf(size_t row, AttrType attribute) {
    for (Change& change : _changeValue)
        if (change.Row == row && change.Attribute == attribute) return change;
    return _changeValue.emplace_back(Change{row, attribute, 0});
}

void BaseBuff::RevertAttribute(float share) {
    // The list is emptied before the first write, so a nested or second call takes nothing back
    // twice.
    for (const Change& change : std::exchange(_changeValue, {})) {
        const AttrType attribute = change.Attribute;
        if (attribute == AttrType::HP || attribute == AttrType::MaxHP || attribute == AttrType::ShieldHP) continue;
        Mounter->AttrComponent->SetValue(attribute, {.Add = -share * change.Amount});
    }
}

void BaseBuff::PlayEffect() {
    if (_config.DisplayEffect >= 1 && Mounter->EntityObj && EffectManager::Ins())
        _effectNode = EffectManager::Ins()->ShowEffect(_config.DisplayEffect, Mounter->EntityObj);
}

// RemoveTimeParam is [attribute, comparison, value].
bool BaseBuff::IsArriveAt(int attrType, int value) const {
    const CfgArray<int> param = _config.RemoveTimeParam;
    if (param.size() < 3) {
        engine::Log(engine::LogLevel::Log, "XXXXXXXX,移除时机参数值没配或者配置的不对，buff id：", ID);
        return false;
    }
    const int limit = param[2];
    // param[1] picks the test, from 0 to 4. With 1 and a limit of 100, a value of 99 ends the buff
    // and 100 does not. A negative index turns huge in the cast and fails the check.
    const bool comparisons[] = {value <= limit, value<limit, value == limit, value> limit, value >= limit};
    return attrType == param[0] && size_t(param[1]) < std::size(comparisons) && comparisons[param[1]];
}

float BaseBuff::GetDurationMs() const {
    if (_sideConfig.LifeTime == -1) return std::numeric_limits<float>::infinity();
    const bool isLonger = BuffType(_config.BuffType) == BuffType::Debuff && Attacker && !Attacker->IsDead();
    // A debuff with a LifeTime of 3000 from a living caster with a BuffDurationAdd of 2000 lasts
    // 3600.
    const float factor = isLonger ? 1 + Attacker->GetAttValueF(AttrType::BuffDurationAdd) / 10000.f : 1;
    return factor * float(_sideConfig.LifeTime);
}

}   // namespace game::battle
