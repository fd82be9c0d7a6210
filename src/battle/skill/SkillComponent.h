#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/EntityRef.h"
#include "battle/entity/SkillHolder.h"
#include "battle/skill/SkillDefine.h"
#include "engine/core/Recycling.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/math/Vector.h"
#include "framework/table/CfgArray.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace game::battle {

class SkillAIComponent;

// Holds an entity's skills and casts them: special and initiative skills one at a time when they are ready, passive
// skills when an event passes their conditions, and the combo and next skills that follow from those.
class SkillComponent final : public SkillHolder {
public:
    using SkillList = engine::RecycledVector<std::shared_ptr<BaseSkill>>;

    // Every entity's SkillHolder is one of these.
    static SkillComponent& Of(const CombatEntity& entity);

    void OnRelease() override { Clear(); }

    BaseComponent& AddSkillAI(ESkillAI kind) override;
    void SetAIActive(bool isActive) override;

    BaseSkill* AddSkill(int skillID, bool isTriggeringNow) override;
    BaseSkill* AddSpecialSkill(int skillID) override;
    BaseSkill* AddInitiativeSkill(int skillID, ESkillSourceType skillType);
    BaseSkill* AddPassiveSkill(int skillID, bool isTriggeringNow);
    void MarkBondingSkill(BaseSkill& skill) override;
    void RemoveSkill(int skillID);   // keeps skills that come from equipment
    void RemoveSkill(BaseSkill& skill);
    void Clear() override;

    const SkillList& Skills() const { return _skillList; }   // the initiative ones, by SkillOrder
    const SkillList& PassiveSkills() const { return _passiveSkillList; }
    // These return null if there is no such skill.
    BaseSkill* GetSkillByID(int id) const;   // initiative or passive
    BaseSkill* GetSkillByCid(int id) const;
    BaseSkill* GetPassiveSkillByID(int id) const;
    std::vector<CellBuffSkill> GetCellBuffSkills() const override;
    float GetMaxAttackRange() const;

    void InitSkillCD() override;
    void SetSkillCDInit();
    int GetInitCD(const BaseSkill& skill) const override;
    int GetSkillCD(const BaseSkill& skill) const override;

    // Runs the cool-downs and starts what is ready. Called on every physics step.
    void ProcessSkill();
    bool CanRelease(BaseSkill& skill) override;
    engine::Task<> Cast(BaseSkill& skill) override;
    // Casts a new skill at the target, once for each position or once without any.
    void OnDoNextSkill(int skillID, CombatEntity* target, std::span<const engine::Vector3> positions = {});

    bool CheckPassiveSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                           const ConditionArgs& args = {}) override;
    // Returns the AttrDamage of the first passive skill of this kind whose conditions pass; empty if there is none.
    CfgArray<int> CheckSpecialSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                    ESkillType skillType, const ConditionArgs& args = {});

    std::shared_ptr<BaseSkill> LastSkill;   // whose automatic cast ended last

    // Nothing in the game calls these yet.
    void RemovePassiveSkill(int skillID);
    const SkillList& SpecialSkills() const { return _specialSkillList; }
    BaseSkill* GetSummonSkill() const;
    float GetArriveDistance() const;   // the shortest reach
    void DoSummonSkillAsync();
    static bool CheckShake(int releaseEffType);
    void CheckBondsSkill(const BaseSkill& skill) const;   // announces the cast of a bond skill

private:
    enum class ESkillState { None, Prepare, Attacking };

    void CheckAddComboSkill(const BaseSkill& parentSkill);
    void GetReleaseSkill();
    bool CanStart(const BaseSkill& skill) const;
    engine::Task<> CastInTurn(SkillList skills);
    engine::Task<> CastSummon(std::shared_ptr<BaseSkill> skill);
    engine::Task<> DoSkill(BaseSkill& skill);
    void EndTurn(BaseSkill& skill);           // restarts its cool-down, and frees its owner
    void FreeOwner(const BaseSkill& skill);   // for the next cast, unless he has been released
    void EndCast(const std::shared_ptr<BaseSkill>& skill);
    // With a position, the combo skills count as next skills.
    void ComboSkillProcess(const BaseSkill& skill, CombatEntity* target, std::optional<engine::Vector3> position = {});
    void StartNextSkill(int skillID, CombatEntity* target, engine::Vector3 position);

    SkillAIComponent* _aiCtrl = nullptr;
    SkillList _skillList, _specialSkillList, _passiveSkillList;
    engine::OrderedMap<int, SkillList> _comboSkills;   // by the id of their parent; they only hear that its cast ended
    SkillList _releasable;                             // kept for its storage
    ESkillState _skillState = ESkillState::None;
};

}   // namespace game::battle
