/*
 * Shows a skill's effects and its warning marker, with a column of the row for each phase of a
 * cast. The two DoEffect methods refuse effect 0 and looping effects; DoSkillEffect calls
 * ShowEffect directly, without that check. Effects at a point end in ShowEffect, which binds those
 * with an object to a skill, while effects on the owner's node go straight to the EffectManager
 * and are not bound here.
 */
#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/Shooter.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/TargetFactory.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "engine/text/Parse.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/EffectCfg.h"
#include "tables/SkillCfg.h"

// What a skill shows: its warning marker and its effects.
namespace game::battle {

namespace {

// The effects of this skill strike in the name of whatever its owner cast before it.
constexpr int echoSkillId = GameConfig::Skill::NeedUseLastSkillWhenDead;

// Nobody would release a looping effect.
bool CanShowOnce(int effectId, engine::LogLevel level) {
    if (effectId == 0) return false;
    const EffectCfg* row = FindRow<EffectCfg>(effectId);
    // A missing row passes here; only a row marked as looping is refused and logged.
    if (!row || row->IsLoop != 1) return true;
    engine::Log(level, effectId, "特效不能用重复播");
    return false;
}

}   // namespace

engine::Ref<BaseEffectNode> BaseSkill::ShowEffect(int effectId, engine::Vector3 position) {
    BaseEffectNode& node = EffectManager::Ins()->GetEffect(effectId);
    const EffectRef effect = node;
    // Bound before it plays, so that the effect has its skill from its first moment. The skill
    // must be held by a shared_ptr for this.
    if (Shooter* shooter = Battle().GetShooter(); shooter && node.Eobj())
        shooter->BindEffect(*node.Eobj(), shared_from_this());
    // A bolt needs two ends, the owner's attack point and the position; other effects need the
    // position alone.
    if (node.EftType == EffectType::THUNDER)
        node.Play(EffectBolt{Owner->AtkPoint(), position});
    else
        node.Play(position);
    return effect;
}

// The marker is made for the first cast, since most next and combo skills never get that far.
void BaseSkill::DoEarlyWarning() {
    if (_config.WarningEffect == 0) return;
    if (Shooter* shooter = Battle().GetShooter(); shooter && !_warning) {
        if (const auto* effect = FindRow<EffectCfg>(_config.WarningEffect)) _warning = shooter->CreateWarning(*effect);
    }
    if (_warning) _warning->Show(*this);
}

void BaseSkill::HideEarlyWarning() {
    if (_warning) _warning->Hide();
}

void BaseSkill::DoSkillEffect() {
    // Without a target, only SkillPlace::NextSkill has somewhere to show effects, namely
    // nextSkillPos.
    if (!Target && _config.SkillPosition != SkillPlace::NextSkill) return;
    for (int effectId : GetSkillEffectCfg()) {
        // A nextSkillPos of zero counts as not set, and the target's hit point is used. With (3,
        // 0, 5) the effect appears there even if there is a target.
        const bool isOnTarget = Target && nextSkillPos == engine::Vector3();
        if (effectId > 0) ShowEffect(effectId, isOnTarget ? Target->HitPoint() : nextSkillPos);
    }
}

void BaseSkill::DoReleaseEffect() {
    // The first entry is the effect's ID as text, and the second, if there is one, names the bone
    // to hang it on.
    const CfgArray<std::string_view> effect = _config.ReleaseEffect;
    if (effect.empty() || !IsOwnerPresent()) return;
    if (const std::optional<int> effectId = engine::ParseInt(effect[0]))
        DoEffect(*effectId, effect.size() > 1 ? effect[1] : std::string_view());
    else
        engine::Log(engine::LogLevel::Warning, "技能释放特效配置错误：", ID);
}

void BaseSkill::DoPerpareEffect() {
    if (WeaponIndex > 0 || _config.StartEffect.empty() || !IsOwnerPresent()) return;
    const std::optional<int> effectId = engine::ParseInt(_config.StartEffect[0]);
    if (!effectId) return;
    // Places up to FirstPlacement in the enum mean the owner's attack point; later ones are asked
    // of the finder.
    if (_config.SkillPosition <= SkillPlace::FirstPlacement) return DoEffect(*effectId, Owner->AtkPoint());

    const engine::RecycledVector<engine::Vector3> points = Finder().GetPositions(_config.SkillPosition, 1, Owner->Camp);
    if (points.empty())
        engine::Log(engine::LogLevel::Error, "技能ID:", ID, "，特效位置配置错误");
    else
        DoEffect(*effectId, points.front());
}

void BaseSkill::DoHitEffect(CombatEntity& target) {
    if (const std::optional<int> effectId = engine::ParseInt(_config.HitEffect)) DoEffect(*effectId, target.HitPoint());
}

void BaseSkill::DoEffect(int effectId, std::string_view skeletonParentName) {
    if (!CanShowOnce(effectId, engine::LogLevel::Error)) return;
    engine::Ref<engine::Node> parent = Owner->EntityObj;
    if (parent && !skeletonParentName.empty()) {
        parent = parent->FindBelow(skeletonParentName);
        if (!parent) engine::Log(engine::LogLevel::Error, "没找到名为：", skeletonParentName, "的骨骼节点");
    }
    // A bone that was not found has left parent null, and the effect is still shown, but without a
    // parent.
    EffectManager::Ins()->ShowEffect(effectId, parent ? EffectArgs(parent) : EffectArgs());
}

void BaseSkill::DoEffect(int effectId, engine::Vector3 position) {
    if (!CanShowOnce(effectId, engine::LogLevel::Warning)) return;
    // LastSkill may be null, and then the skill shows the effect in its own name.
    BaseSkill* echoed = ID == echoSkillId ? OwnerSkills().LastSkill.get() : nullptr;
    (echoed ? echoed : this)->ShowEffect(effectId, position);
}

int BaseSkill::FirstSkillEffect() const { return GetSkillEffectCfg().empty() ? 0 : GetSkillEffectCfg()[0]; }

}   // namespace game::battle
