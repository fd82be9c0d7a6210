#include "battle/entity/CaptainEntity.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/SkillType.h"
#include "battle/effect/EffectManager.h"
#include "battle/effect/EffectScripts.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/PeripheryComponent.h"
#include "battle/entity/display/UIComponent.h"
#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillLevelCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>
#include <cmath>

namespace game::battle {

namespace {

constexpr int splashEffect = 97, defeatEffect = 173, castEffect = 174;
constexpr float castScale = 1.3f, castScaleSeconds = 0.5f;
constexpr int castPauseMs = 500;

}   // namespace

CaptainEntity::CaptainEntity(BaseBattle& battle, ECamp camp) : CombatEntity(EntityType::Captain, battle) {
    Camp = camp;
}

CaptainEntity::~CaptainEntity() = default;

void CaptainEntity::OnInit(engine::Node& object, std::shared_ptr<game::HeroData> heroData, std::string_view skinName,
                           const HeroFightCfg& heroFight) {
    HeroData = std::move(heroData);
    ID = HeroData->Cid;
    Config = HeroData->Config();
    HeroFight = &heroFight;

    InitComponents(object);
    AnimatorComp = AnimatorComponent = &AddComponent<HeroAnimatorComponent>();
    if (const engine::Node* root = engine::Scene::Find("XRoot")) _light = root->Child("Light");
    if (_light) {
        if (const engine::Node* cone = _light->Child("FreeFormLight")) _lightFollower = cone->Get<LightFollow>();
        _light->SetShown(false);
    }

    AddComponent<PeripheryComponent>().AddPeriphery2AttrComponent(*HeroData);
    AttrComponent->SetValue(AttrType::HP, {.Override = GetAttValueF(AttrType::MaxHP)});
    AttrComponent->UpdateAllCur2BaseAttr();
    IsActive = true;

    InitSkills();
    InitSkin(skinName);
    UpdateScale(1);
    InitSkillLevels();
    SkillSumCd = CaptainSkill ? SkillComponent->GetInitCD(*CaptainSkill) : 0;
    SkillRemainCd = BattleHooks::Ins().CheckGuideCombatComplete() ? SkillSumCd : LockedByGuide;
    UpdateBloodBarValue();
}

void CaptainEntity::InitSkills() {
    if (Config->SkillID.empty()) return engine::Log(engine::LogLevel::Error, "角色ID:", ID, " 技能列表为空");
    for (const CfgArray<int>& lists : HeroFight->SkilledID) {
        if (lists.empty()) continue;
        if (!SkillListCfg) SkillListCfg = FindRow<game::SkillListCfg>(lists[0]);
        const std::vector<const SkillCfg*> rows = GetSkillCfg(lists[0]);
        if (BaseSkill* skill = rows.empty() ? nullptr : SkillComponent->AddSkill(rows[0]->ID, false)) {
            CaptainSkill = skill;
            _isSteal = ESkillType(rows[0]->SkillType) == ESkillType::Steal;
        }
    }
}

void CaptainEntity::InitSkillLevels() {
    for (const SkillLevelCfg* level : HeroData->GetCaptainSkillLevelCfgList(false))
        Battle->Context.Cards().SetSkillAttrbute(OwnerInsID, level->ReplaceTableId, level->ReplaceField,
                                                 level->ReplaceContent);
}

void CaptainEntity::OnRelease() {
    IsActive = false;
    CombatEntity::OnRelease();
}

void CaptainEntity::SetBattle(BaseBattle& battle, bool show) {
    Battle = &battle;
    Camp = OwnerInsID == battle.BottomPlayerDataInsID ? ECamp::Player : ECamp::Opponent;
    SetShow(show);
}

void CaptainEntity::SetShow(bool show) {
    if (!EntityObj) return;
    EntityObj->SetShown(show);
    // He looks toward the middle of the board. From the middle itself, the two sides look opposite ways.
    const float x = Position().x;
    AnimatorComponent->UpdateAnimatorDir((std::abs(x) > 0.5f ? x < 0 : Camp == ECamp::Player) ? 1 : -1);
}

void CaptainEntity::UpdateScale(float otherRate) { AnimatorComponent->SetModelScale(*HeroFight, 1, otherRate); }

bool CaptainEntity::IsDead() const { return Battle->Context.GetPlayerHp(OwnerInsID) <= 0; }

bool CaptainEntity::IsOnScreen() const { return Battle == Battle->Context.Battle(); }

void CaptainEntity::SetHit() {
    if (!_isShowingSkillAnim && IsOnScreen()) AnimatorComponent->SetHit();
}

// The blast throws him into the nearest water: the channel, or the sea behind his half.
engine::Task<> CaptainEntity::GoOverboard() {
    constexpr float height = 1.8f, seconds = 0.8f, farthestChannel = 3, sea = 8.7f;
    if (!EntityObj || !IsOnScreen()) co_return;
    if (EffectManager* effects = EffectManager::Ins()) effects->ShowEffect(defeatEffect, Position());
    const engine::Vector3 from = Position();
    const engine::Vector3 water{from.x, std::abs(from.y) < farthestChannel ? 0 : std::copysign(sea, from.y), from.z};
    const std::vector<engine::Vector3> way{{from.x, std::max(from.y, water.y) + height, from.z}, water};
    co_await TweenAlong(*EntityObj, way, seconds);
    SetShow(false);
    if (EffectManager* effects = EffectManager::Ins()) effects->ShowEffect(splashEffect, water);
}

void CaptainEntity::UpdateBloodBarValue() {
    if (const Opponent* side = Battle->Context.GetOpponentDataByInsID(OwnerInsID))
        UIComponent->UpdateBloodBarValue(side->HP, side->MaxHP);
}

bool CaptainEntity::CheckCaptainSkill() {
    if (!CaptainSkill || SkillRemainCd != 0) return false;
    if (!IsOnScreen()) return true;
    return CanAttack() && SkillComponent->CanRelease(*CaptainSkill) &&
           (_isSteal || Battle->IsWaveInProgress(ECamp::Opponent));
}

void CaptainEntity::DoCaptainSkill(bool noEffect) {
    if (IsOnScreen() && !CheckCaptainSkill()) return;
    if (noEffect || !IsOnScreen()) return RestartCoolDown();

    Battle->Context.PlayerCaptainSkill[OwnerInsID].push_back(Battle->GetCurrTurnNum());
    _isShowingSkillAnim = true;
    if (EffectManager* effects = EffectManager::Ins()) {
        if (const EffectRef effect = effects->ShowEffect(castEffect, Position()))
            CommonTools::IgnoreTimeScale(effect->Object());
    }
    Spawn(*this, PresentSkill());
    Battle->Display().ShowCaptainReleaseEffect(Camp);
    Battle->Display().ShowCaptainSkillBanner(Camp, Config->SkillImage);
    RestartCoolDown();
    RefreshSkillState();
}

void CaptainEntity::RestartCoolDown() {
    SkillSumCd = SkillRemainCd = CaptainSkill ? SkillComponent->GetSkillCD(*CaptainSkill) : 0;
}

// The captain grows in a spotlight, the battle stands still for a moment, and then he casts.
engine::Task<> CaptainEntity::PresentSkill() {
    ShowSpotlight();
    co_await TweenCastScale(1, castScale);
    co_await Battle->Context.PauseFor(castPauseMs);
    if (_light) _light->SetShown(false);
    if (!Battle->IsFinished()) co_await engine::Quiet(SkillComponent->Cast(*CaptainSkill));
    co_await TweenCastScale(castScale, 1);
    _isShowingSkillAnim = false;
}

void CaptainEntity::ShowSpotlight() {
    if (!_light) return;
    _light->SetLocalScale(1);
    if (_lightFollower) _lightFollower->SetPosition(Position() + engine::Vector3{0.25f, 0, 0});
    _light->SetLocalScale({1, 0, 1});
    TweenScale(*_light, engine::Axis::Y, 1, 0.2f).Unscaled().OnDone([light = _light] { light->SetShown(true); });
}

engine::Tween CaptainEntity::TweenCastScale(float from, float to) {
    const auto scale = [this](float rate) { UpdateScale(rate); };
    return engine::TweenFloat(from, to, castScaleSeconds, scale).Unscaled().OwnedBy(*this);
}

void CaptainEntity::SetCanCaptainSkill() {
    SkillRemainCd = 0;
    Battle->Context.RefreshCaptainSkill();
}

void CaptainEntity::ChangeWave() {
    if (SkillRemainCd > 0) --SkillRemainCd;
    UpdateBloodBarValue();
    engine::Log(engine::LogLevel::Log, "CaptainEntity 船长技能cd:", InsID, " - ", SkillRemainCd);
}

void CaptainEntity::RefreshSkillState() {
    if (IsOnScreen()) Battle->Context.RefreshCaptainSkill();
}

std::vector<int> CaptainEntity::GetCaptainSkillInfo() const {
    std::vector<int> info{HeroData->Cid, HeroData->Lv};
    if (HeroData->SkillLevels)
        for (const auto& [group, level] : *HeroData->SkillLevels) info.push_back(level);
    return info;
}

void CaptainEntity::OnFrozen(float /*oldValue*/, float newValue) {
    if (Battle->Context.IsFinished()) return;
    Battle->Display().ShowCaptainFrozenEffect(Camp, newValue > 0);
    RefreshSkillState();
}

void CaptainEntity::OnSilence(float /*oldValue*/, float newValue) {
    if (Battle->Context.IsFinished()) return;
    Battle->Display().ShowCaptainSilenceEffect(Camp, newValue > 0);
    RefreshSkillState();
}

void CaptainEntity::OnDizziness(float /*oldValue*/, float /*newValue*/) { RefreshSkillState(); }
void CaptainEntity::OnCobwebBinding(float /*oldValue*/, float /*newValue*/) { RefreshSkillState(); }
void CaptainEntity::OnCanAtk(float /*oldValue*/, float /*newValue*/) { RefreshSkillState(); }

void CaptainEntity::SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) {
    SetHeroAttributeEffectState(attrType, isEnable, effectId);
}

}   // namespace game::battle
