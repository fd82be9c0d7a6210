#pragma once

#include "battle/entity/CombatEntity.h"
#include "engine/core/task/Task.h"

#include <memory>
#include <vector>

namespace engine {
class Tween;
}

namespace game {
struct HeroCfg;
struct HeroData;
struct HeroFightCfg;
struct SkillListCfg;
}   // namespace game

namespace game::battle {

class BaseSkill;
class HeroAnimatorComponent;
class LightFollow;

// Stands at the end of the path, shows his side's hearts, and owns the one skill that is cast by hand and then rests
// for some turns.
class CaptainEntity final : public CombatEntity {
public:
    static constexpr int LockedByGuide = -1;   // as SkillRemainCd

    CaptainEntity(BaseBattle& battle, ECamp camp);
    ~CaptainEntity() override;

    void OnInit(engine::Node& object, std::shared_ptr<game::HeroData> heroData, std::string_view skinName,
                const HeroFightCfg& heroFight);
    void OnRelease() override;

    void SetBattle(BaseBattle& battle, bool show);
    void SetShow(bool show);
    void UpdateScale(float otherRate);

    bool IsDead() const override;   // his side has no hearts left
    void SetHit();
    engine::Task<> GoOverboard();   // after his last heart
    void UpdateBloodBarValue();

    bool CheckCaptainSkill();
    // Casts the skill. With noEffect, or in a battle that is not on screen, it only restarts the cool-down.
    void DoCaptainSkill(bool noEffect);
    void SetCanCaptainSkill();
    void ChangeWave();   // at the end of each turn
    void RefreshSkillState();
    void UpdateCaptainSkillUi(bool /*canRelease*/) { RefreshSkillState(); }
    // For the statistics: id, level, and the level of each skill.
    std::vector<int> GetCaptainSkillInfo() const;

    void OnFrozen(float oldValue, float newValue) override;
    void OnSilence(float oldValue, float newValue) override;
    void OnDizziness(float oldValue, float newValue) override;
    void OnCobwebBinding(float oldValue, float newValue) override;
    void OnCanAtk(float oldValue, float newValue) override;
    void SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) override;

    std::shared_ptr<game::HeroData> HeroData;
    const HeroCfg* Config = nullptr;
    const HeroFightCfg* HeroFight = nullptr;
    const game::SkillListCfg* SkillListCfg = nullptr;   // has the icon of the skill button; may be null
    HeroAnimatorComponent* AnimatorComponent = nullptr;
    BaseSkill* CaptainSkill = nullptr;   // may be null
    int SkillSumCd = 0;                  // turns that the present cool-down started with
    int SkillRemainCd = 0;               // turns left; 0 is ready

private:
    void InitSkills();
    void InitSkillLevels();
    void RestartCoolDown();
    bool IsOnScreen() const;
    engine::Task<> PresentSkill();
    void ShowSpotlight();
    engine::Tween TweenCastScale(float from, float to);

    bool _isSteal = false;   // the skill needs no monsters
    bool _isShowingSkillAnim = false;
    engine::Ref<engine::Node> _light;
    engine::Ref<LightFollow> _lightFollower;
};

inline CaptainEntity* AsCaptain(CombatEntity* entity) {
    return entity && entity->Type == EntityType::Captain ? static_cast<CaptainEntity*>(entity) : nullptr;
}

}   // namespace game::battle
