#include "battle/entity/SummonEntity.h"

#include "battle/core/LayerUtility.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/anim/SummonAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/move/SummonMoveComponent.h"
#include "battle/entity/state/SummonStateComponent.h"
#include "engine/scene/Node.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

SummonEntity::SummonEntity(BaseBattle& battle) : CombatEntity(EntityType::Summon, battle) {}

SummonEntity::~SummonEntity() = default;

void SummonEntity::OnInit(engine::Node& object, const XMonsterCfg& config) {
    SetConfig(config);
    InitComponents(object);
    MoveComp = MoveCom = &AddComponent<SummonMoveComponent>();
    AnimatorComp = SummonAnimatorComponent = &AddComponent<battle::SummonAnimatorComponent>();
    StateComp = StateComponent = &AddComponent<SummonStateComponent>();
    SkillComponent->AddSkillAI(ESkillAI::Hero);
    DeathComp = &AddComponent<SummonDeathComponent>();
}

void SummonEntity::SetConfig(const XMonsterCfg& config) {
    Config = &config;
    ID = config.ID;
}

void SummonEntity::OnActive(const XMonsterCfg& config, engine::Vector3 position, HeroEntity* summoner) {
    SetConfig(config);
    // The side comes first, because skills read their rows from it.
    Summoner = summoner;
    if (summoner) {
        Battle = summoner->Battle;
        Camp = summoner->Camp;
        OwnerInsID = summoner->OwnerInsID;
    }
    CombatEntity::OnActive();
    InitConfig();
    IsActive = true;
    EntityObj->SetPosition(position);
    if (EffectManager* effects = EffectManager::Ins(); effects && Config->BornEffect != 0)
        effects->ShowEffect(Config->BornEffect, position);
    StateComponent->SetState(StateType::Idle);
    DeathComp->Reset();

    const bool isPlayers = Camp == ECamp::Player;
    EntityObj->SetLayer(isPlayers ? LayerUtility::SummonLayer() : LayerUtility::MonsterLayer());
    const engine::Vector3 angles = EntityObj->Angles();
    EntityObj->SetAngles({angles.x, angles.y, isPlayers ? 0.f : 180.f});
}

void SummonEntity::InitConfig() {
    EntityObj->SetLocalScale({Config->Scale, Config->Scale, 1});
    _ownAttributes.clear();
    if (Config->SkillID.empty()) return;
    for (const int skillID : Config->SkillID) SkillComponent->AddSkill(skillID, false);
    for (const CfgArray<int>& pair : Config->Attribute) {
        const auto type = AttrType(pair[0]);
        _ownAttributes.emplace_back(type, pair[1]);
        // Hits are taken from the component, so life that comes from the hero must be copied there.
        const bool isLife = type == AttrType::HP || type == AttrType::MaxHP;
        AttrComponent->Add(type, isLife ? GetAttValueF(type) : float(pair[1]));
    }
}

void SummonEntity::OnRelease() {
    StopFighting();
    AttrComponent->Reset();
    CombatEntity::OnRelease();
}

std::optional<int> SummonEntity::FindOwnAttribute(AttrType type) const {
    for (const auto& [each, value] : _ownAttributes)
        if (each == type) return value;
    return std::nullopt;
}

int SummonEntity::GetAttValue(AttrType type) const {
    const std::optional<int> own = FindOwnAttribute(type);
    if (type == AttrType::AtkSpeed) return own.value_or(0) + GetExtraAtkSpeedByPlayer();
    if (own != 0) return own.value_or(0);
    return Summoner ? Summoner->GetAttValue(type) : 0;
}

float SummonEntity::GetAttValueF(AttrType type) const {
    const std::optional<int> own = FindOwnAttribute(type);
    if (own != 0) return float(own.value_or(0));
    return Summoner ? Summoner->GetAttValueF(type) : 0;
}

int SummonEntity::GetExtraAtkSpeedByPlayer() const {
    if (!Summoner) return 0;
    const int64_t rate = Summoner->GetAttValue(AttrType::SummonAtkSpeedPerAtkSpeed);
    return engine::ClampToInt(rate * Summoner->GetAttValue(AttrType::AtkSpeed) / 10000);
}

}   // namespace game::battle
