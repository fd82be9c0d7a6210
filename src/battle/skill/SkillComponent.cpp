#include "battle/skill/SkillComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillAIComponent.h"
#include "battle/skill/SkillConditionManager.h"
#include "battle/skill/SkillFactory.h"
#include "battle/skill/TriggerDepth.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"

namespace game::battle {

namespace {

// Casts of heroes that are under way. Each battle scene counts from 0, so that it doesn't depend on the one before.
int& ReadyToAttackCount(BattleContext& scene) {
    static engine::PerRun<std::pair<engine::Ref<BattleContext>, int>> count;
    if (count->first.Get() != &scene) *count = {scene, 0};
    return count->second;
}

BaseSkill* FindSkill(const SkillComponent::SkillList& skills, int id) {
    const auto found = std::ranges::find(skills, id, [](const auto& skill) { return skill->ID; });
    return found == skills.end() ? nullptr : found->get();
}

std::optional<SkillActionType> ActionTypeOf(int skillID) {
    if (skillID <= 0) return std::nullopt;
    if (const auto* row = FindRow<SkillCfg>(skillID)) return SkillActionType(row->SkillActionType);
    engine::Log(engine::LogLevel::Error, "Skill Config Error: ", skillID);
    return std::nullopt;
}

bool IsSpecialFlag(const BaseSkill& skill) {
    return skill.Kind() == ESkillType::SpecialFlag || skill.Kind() == ESkillType::SpecialFlag_AddWeapon;
}

// A monster's passive skill pushes the monster itself back.
void RepelOwner(const BaseSkill& skill) {
    const CfgArray<int> repel = skill.Config().Repel;
    MonsterEntity* monster = AsMonster(skill.Owner);
    if (repel.empty() || !monster) return;
    if (ERepelType(repel[0]) == ERepelType::StepBack) monster->MoveComponent->StepBack(repel[1]);
    if (ERepelType(repel[0]) == ERepelType::Vanish) monster->SetActionBack(repel);
}

engine::Task<> HoldAndCast(std::shared_ptr<BaseSkill> skill) { co_await skill->DoSkill(nullptr); }

}   // namespace

SkillComponent& SkillComponent::Of(const CombatEntity& entity) {
    return static_cast<SkillComponent&>(*entity.SkillComponent);
}

BaseComponent& SkillComponent::AddSkillAI(ESkillAI kind) {
    _aiCtrl = kind == ESkillAI::Hero ? &Entity->AddComponent<HeroSkillAIComponent>()
                                     : &Entity->AddComponent<SkillAIComponent>();
    return *_aiCtrl;
}

void SkillComponent::SetAIActive(bool isActive) {
    if (_aiCtrl) _aiCtrl->IsActive = isActive;
}

BaseSkill* SkillComponent::AddSkill(int skillID, bool isTriggeringNow) {
    const std::optional<SkillActionType> type = ActionTypeOf(skillID);
    if (type == SkillActionType::Passivity) return AddPassiveSkill(skillID, isTriggeringNow);
    return type == SkillActionType::Initiative ? AddInitiativeSkill(skillID, ESkillSourceType::Initiative) : nullptr;
}

BaseSkill* SkillComponent::AddSpecialSkill(int skillID) {
    if (ActionTypeOf(skillID) != SkillActionType::Initiative) return nullptr;
    return AddInitiativeSkill(skillID, ESkillSourceType::SpecialSkill);
}

BaseSkill* SkillComponent::AddInitiativeSkill(int skillID, ESkillSourceType skillType) {
    if (skillID < 1 || GetSkillByCid(skillID)) return nullptr;
    const std::shared_ptr<BaseSkill> skill = SkillFactory::GenSkill(skillID, *Entity);
    if (!skill) return nullptr;
    skill->AddType = skillType;
    if (skillType == ESkillSourceType::SpecialSkill) {
        _specialSkillList.push_back(skill);
    } else {
        _skillList.push_back(skill);
        engine::StableSortBy(_skillList, [](const auto& each) { return each->Config().SkillOrder; });
    }
    CheckAddComboSkill(*skill);
    skill->OnAdd();
    return skill.get();
}

BaseSkill* SkillComponent::AddPassiveSkill(int skillID, bool isTriggeringNow) {
    const std::shared_ptr<BaseSkill> skill = skillID < 1 ? nullptr : SkillFactory::GenSkill(skillID, *Entity);
    if (!skill) return nullptr;
    _passiveSkillList.push_back(skill);
    SkillConditionLogic::Ins().SkillAdded(Entity, skill->Config());
    if (isTriggeringNow && AsHero(Entity)) skill->TriggerCondition(*Entity);
    return std::ranges::count(_passiveSkillList, skill) ? skill.get() : nullptr;
}

void SkillComponent::MarkBondingSkill(BaseSkill& skill) { skill.IsBondingSkill = true; }

void SkillComponent::RemoveSkill(int skillID) {
    BaseSkill* skill = GetSkillByID(skillID);
    if (skill && skill->AddType != ESkillSourceType::Equip) RemoveSkill(*skill);
}

void SkillComponent::RemoveSkill(BaseSkill& skill) {
    const std::shared_ptr<BaseSkill> held = skill.shared_from_this();
    if (std::erase(_skillList, held)) {
        _comboSkills.Remove(skill.ID);
    } else if (!std::erase(_passiveSkillList, held)) {
        engine::Log(engine::LogLevel::Error, "技能UID = ", skill.ID, " 对应的技能不存在，请检查");
        return;
    }
    skill.OnRemove();
}

// A cast that is under way ends by itself, and leaves the entity's next life alone.
void SkillComponent::Clear() {
    for (SkillList* skills : {&_skillList, &_specialSkillList, &_passiveSkillList})
        for (const auto& skill : std::exchange(*skills, {})) skill->OnRemove();
    _comboSkills.clear();
    LastSkill = nullptr;
    _skillState = ESkillState::None;
}

BaseSkill* SkillComponent::GetSkillByID(int id) const {
    BaseSkill* skill = GetSkillByCid(id);
    return skill ? skill : GetPassiveSkillByID(id);
}

BaseSkill* SkillComponent::GetSkillByCid(int id) const { return FindSkill(_skillList, id); }

BaseSkill* SkillComponent::GetPassiveSkillByID(int id) const { return FindSkill(_passiveSkillList, id); }

float SkillComponent::GetMaxAttackRange() const {
    float range = 0;
    for (const auto& skill : _skillList) range = std::max(range, skill->GetAttRange());
    return range;
}

std::vector<CellBuffSkill> SkillComponent::GetCellBuffSkills() const {
    std::vector<CellBuffSkill> found;
    for (const SkillList* skills : {&_skillList, &_passiveSkillList})
        for (const auto& skill : *skills) {
            if (skill->Kind() != ESkillType::GainBuff || skill->Config().BuffId.empty()) continue;
            const CfgArray<int> effects = skill->GetSkillEffectCfg();
            found.push_back({skill->Config().BuffId[0], skill->InsID, effects.empty() ? 0 : effects[0]});
        }
    return found;
}

void SkillComponent::InitSkillCD() {
    for (const auto& skill : _skillList) skill->InitCD();
    SetSkillCDInit();
}

void SkillComponent::SetSkillCDInit() {
    for (const auto& skill : _skillList) skill->SetCDTimeInit();
}

int SkillComponent::GetInitCD(const BaseSkill& skill) const { return skill.Config().InitCD; }

int SkillComponent::GetSkillCD(const BaseSkill& skill) const { return skill.GetSkillCDCfg(); }

void SkillComponent::ProcessSkill() {
    if (!Enabled || (_skillList.empty() && _specialSkillList.empty()) || !Entity->CanAttack()) return;
    for (const auto& skill : _specialSkillList) skill->UpdateCDTime();
    for (const auto& skill : _skillList) skill->UpdateCDTime();

    // Also during a cast: asking a skill keeps its targets fresh until its shot leaves.
    GetReleaseSkill();
    SkillList ready;
    if (std::ranges::any_of(_releasable, [this](const auto& skill) { return CanStart(*skill); })) ready = _releasable;
    _releasable.clear();
    if (!ready.empty()) Spawn(*Entity->Battle, CastInTurn(std::move(ready)));
}

bool SkillComponent::CanRelease(BaseSkill& skill) { return skill.CanRelease(); }

engine::Task<> SkillComponent::Cast(BaseSkill& skill) { return HoldAndCast(skill.shared_from_this()); }

void SkillComponent::OnDoNextSkill(int skillID, CombatEntity* target, std::span<const engine::Vector3> positions) {
    if (!Entity->Battle->InBattle()) return;
    const TriggerDepth depth;
    if (depth.IsTooDeep(skillID)) return;
    if (positions.empty()) StartNextSkill(skillID, target, {});
    for (const engine::Vector3 position : positions) StartNextSkill(skillID, target, position);
}

bool SkillComponent::CheckPassiveSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                       const ConditionArgs& args) {
    if (_passiveSkillList.empty() || Entity->CanPassiveNotAttack()) return false;
    bool hasReacted = false;
    // By index: a passive skill can add others, or release this entity.
    for (size_t index = 0; index < _passiveSkillList.size(); ++index) {
        const std::shared_ptr<BaseSkill> skill = _passiveSkillList[index];
        if (IsSpecialFlag(*skill) || !skill->TriggerCondition(attacker, target, condType, args)) continue;
        if (!std::exchange(hasReacted, true)) RepelOwner(*skill);
    }
    return hasReacted;
}

CfgArray<int> SkillComponent::CheckSpecialSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                                ESkillType skillType, const ConditionArgs& args) {
    for (const auto& skill : _passiveSkillList) {
        if (skill->Kind() == skillType && skill->TriggerSpecialSkill(attacker, target, condType, args))
            return skill->GetAttrDamageCfg();
    }
    return {};
}

void SkillComponent::RemovePassiveSkill(int skillID) {
    if (BaseSkill* skill = GetPassiveSkillByID(skillID)) RemoveSkill(*skill);
}

BaseSkill* SkillComponent::GetSummonSkill() const {
    for (const auto& skill : _skillList)
        if (skill->Kind() == ESkillType::SummonWave) return skill.get();
    return nullptr;
}

float SkillComponent::GetArriveDistance() const {
    float distance = _skillList.empty() ? 0 : 100;
    for (const auto& skill : _skillList)
        if (skill->Config().AttRange != 0) distance = std::min(distance, skill->GetAttRange());
    return distance;
}

void SkillComponent::DoSummonSkillAsync() {
    if (BaseSkill* skill = GetSummonSkill()) Spawn(*Entity->Battle, CastSummon(skill->shared_from_this()));
}

bool SkillComponent::CheckShake(int releaseEffType) {
    return releaseEffType != 0 && SkillConditionManager::PercentCondition(releaseEffType);
}

void SkillComponent::CheckBondsSkill(const BaseSkill& skill) const {
    const HeroStatisticsManager* statistics = HeroStatisticsManager::Ins();
    if (!statistics) return;
    const bool isPlayer = Entity->Camp == ECamp::Player;
    const std::vector<BondsSkill>& bonds = isPlayer ? statistics->PlayerBondsSkills : statistics->OpponentBondsSkills;
    for (size_t index = 0; index < bonds.size(); ++index) {
        if (bonds[index].SkillId != skill.ID) continue;
        ZaveDedi::EventMgr().Send(
            isPlayer ? EventConfig::BondsSkillPlayerRelease : EventConfig::BondsSkillOpponentRelease, {int(index)});
    }
}

void SkillComponent::CheckAddComboSkill(const BaseSkill& parentSkill) {
    for (const CfgArray<int> combo : parentSkill.Config().ComboSklls) {
        std::shared_ptr<BaseSkill> skill = SkillFactory::GenSkill(combo[1], *Entity);
        if (!skill) continue;
        skill->UsedForComboSkill();
        _comboSkills[parentSkill.ID].push_back(std::move(skill));
    }
}

// While a special skill can be cast, the initiative ones have to wait.
void SkillComponent::GetReleaseSkill() {
    _releasable.clear();
    for (const SkillList* skills : {&_specialSkillList, &_skillList}) {
        for (const auto& skill : *skills)
            if (skill->CanRelease()) _releasable.push_back(skill);
        if (!_releasable.empty()) return;
    }
}

bool SkillComponent::CanStart(const BaseSkill& skill) const {
    if (_skillState == ESkillState::Attacking || !Entity->Battle->InBattle()) return false;
    return !Entity->IsCanNotAtk() || skill.Config().ArmsSkill == 1;
}

engine::Task<> SkillComponent::CastInTurn(SkillList skills) {
    for (const std::shared_ptr<BaseSkill>& skill : skills) {
        if (!skill->IsOwnerPresent() || !CanStart(*skill)) continue;
        try {
            co_await DoSkill(*skill);
        } catch (const engine::Cancelled&) {
            throw;
        } catch (...) {
            EndTurn(*skill);   // one broken cast must not be the owner's last
            throw;
        }
        EndTurn(*skill);
        EndCast(skill);
        skill->SkillTargets.clear();
    }
}

engine::Task<> SkillComponent::CastSummon(std::shared_ptr<BaseSkill> skill) {
    try {
        co_await DoSkill(*skill);
    } catch (const engine::Cancelled&) {
        throw;
    } catch (...) {
        FreeOwner(*skill);
        throw;
    }
    FreeOwner(*skill);
    EndCast(skill);
}

// Heroes who start together are staggered a little, so that they don't move as one.
engine::Task<> SkillComponent::DoSkill(BaseSkill& skill) {
    _skillState = ESkillState::Attacking;
    if (AsHero(Entity) && ++ReadyToAttackCount(Entity->Battle->Context) >= 2)
        co_await engine::Delay(engine::SharedRandom().Range(0, 100), TokenOf(CancelTokenType::Skill));
    if (skill.IsOwnerPresent() && Entity->Battle->InBattle()) co_await skill.DoSkill(nullptr);
}

void SkillComponent::EndTurn(BaseSkill& skill) {
    skill.ResetCDTime();
    FreeOwner(skill);
    if (AsHero(Entity) && Entity->Battle->InBattle()) --ReadyToAttackCount(Entity->Battle->Context);
}

void SkillComponent::FreeOwner(const BaseSkill& skill) {
    if (skill.IsOwnerPresent()) _skillState = ESkillState::Prepare;
}

void SkillComponent::EndCast(const std::shared_ptr<BaseSkill>& skill) {
    if (skill->IsOwnerPresent()) ComboSkillProcess(*skill, skill->Target.Get());
    if (!skill->IsOwnerPresent()) return;
    for (const auto& combo : _comboSkills.Get(skill->ID)) combo->OnEndAttack(Entity, skill->Target.Get());
    if (Entity->Battle->InBattle()) skill->OnEndAttack(Entity, skill->Target.Get());
    LastSkill = skill;
}

// Each row of ComboSklls is [condition, skill].
void SkillComponent::ComboSkillProcess(const BaseSkill& skill, CombatEntity* target,
                                       std::optional<engine::Vector3> position) {
    for (const CfgArray<int> row : skill.Config().ComboSklls) {
        const std::shared_ptr<BaseSkill> combo = SkillFactory::GenSkill(row[1], *Entity);
        if (!combo || !combo->CheckNextSkillCondition(row[0])) continue;
        combo->IsNextSkill = position.has_value();
        combo->nextSkillPos = position.value_or(engine::Vector3());
        combo->StartCast(target);
    }
}

void SkillComponent::StartNextSkill(int skillID, CombatEntity* target, engine::Vector3 position) {
    const std::shared_ptr<BaseSkill> skill = SkillFactory::GenSkill(skillID, *Entity);
    if (!skill) return;
    skill->IsNextSkill = true;
    skill->nextSkillPos = position;
    skill->StartCast(target);
    ComboSkillProcess(*skill, target, position);
}

}   // namespace game::battle
