/*
 * Builds a hero, runs his life on a cell and exchanges him when his star changes. OnInit stores
 * his data and table rows first, then adds components, sets attributes, activates him and loads
 * his skills, each step relying on earlier ones. The star picks the attack bonus and the skill
 * list, at index star − 1. It is not altered in place: ChangeStarLv clears the cell and has a new
 * hero put there.
 */
#include "battle/entity/HeroEntity.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/Weapon.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/attribute/PeripheryComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/display/UIComponent.h"
#include "battle/entity/state/HeroStateComponent.h"
#include "battle/entity/state/InvincibleFrameComponent.h"
#include "data/hero/HeroData.h"
#include "data/hero/HeroQuality.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

bool IsBondSkill(ECamp camp, int skillID) {
    // Without a statistics manager no skill counts as a bond skill. Any camp but Player is looked
    // up in the opponent's list.
    const auto* statistics = HeroStatisticsManager::Ins();
    if (!statistics) return false;
    const auto& bonds = camp == ECamp::Player ? statistics->PlayerBondsSkills : statistics->OpponentBondsSkills;
    return std::ranges::find(bonds, skillID, &BondsSkill::SkillId) != bonds.end();
}

}   // namespace

HeroEntity::HeroEntity(BaseBattle& battle, ECamp camp, int star)
    : CombatEntity(EntityType::HERO, battle), CurStar(star) {
    Camp = camp;
    // The event key is built from InsID once, here, so the subscription stays with the number the
    // hero has at construction.
    Keep(ZaveDedi::StrEventMgr().Add(AttributeComponent::ChangeEvent(InsID, AttrType::Revenue), [this](const auto&) {
        if (PlayerEntity* player = Battle->Context.GetPlayerEntityByInsID(LocalPlayerInsID)) player->UpdateSilverCoin();
    }));
}

HeroEntity::~HeroEntity() = default;

void HeroEntity::OnInit(engine::Node& object, std::shared_ptr<game::HeroData> heroData, std::string_view skinName,
                        const HeroFightCfg& heroFight) {
    // The pointer is moved into the member and read from there at once, so it must not be null.
    // The fight row is kept by address and has to outlive the hero.
    HeroData = std::move(heroData);
    ID = HeroData->Cid;
    Config = HeroData->Config();
    HeroFight = &heroFight;

    InitComponents(object);
    InitSkin(skinName);
    // One component is stored under two pointers, the base class's general one and this class's
    // typed one. The state component below is treated likewise.
    AnimatorComp = AnimatorComponent = &AddComponent<HeroAnimatorComponent>();
    StateComp = StateComponent = &AddComponent<HeroStateComponent>();
    DeathComp = &AddComponent<HeroDeathComponent>();
    _skillAI = &SkillComponent->AddSkillAI(ESkillAI::Hero);
    AddComponent<PeripheryComponent>().AddPeriphery2AttrComponent(*HeroData);
    AddComponent<InvincibleFrameComponent>();

    // The order matters: OnActive announces the hero to the cards when his attributes are set but
    // his own skills are not yet added.
    InitAttribute();
    OnActive();
    InitSkills();
    UpdateScale(1);
}

void HeroEntity::InitAttribute() {
    // Star 3 reads entry 2. A star beyond the table gets no bonus, and a star below 1 is not
    // allowed for.
    if (CurStar <= int(HeroFight->HeroStarAtk.size())) {
        const CfgArray<int> bonus = HeroFight->HeroStarAtk[size_t(CurStar - 1)];
        const auto type = AttrType(bonus[0]);
        // The second number is in ten-thousandths of the present value and gives the whole new
        // value, not an addition: 200 with 15000 becomes 300.
        AttrComponent->SetValue(type, {.Override = GetAttValueF(type) / 10000.f * float(bonus[1])});
    }
    // Health is filled after the star bonus, so that it matches MaxHP even if the bonus changed
    // that.
    AttrComponent->SetValue(AttrType::HP, {.Override = GetAttValueF(AttrType::MaxHP)});
    AttrComponent->UpdateAllCur2BaseAttr();
    UIComponent->OnEnergyAttributeChange();
}

void HeroEntity::OnActive() {
    CombatEntity::OnActive();
    IsActive = true;
    StateComponent->SetState(StateType::Idle);
    Battle->Context.Cards().HerosCreated(*this);
}

void HeroEntity::InitSkills() {
    // An empty list in the hero's row ends the setup, so he gets neither star skills nor leader
    // skills.
    if (Config->SkillID.empty()) return engine::Log(engine::LogLevel::Error, "角色ID:", ID, " 技能列表为空");
    if (CurStar <= int(HeroFight->SkilledID.size())) {
        for (const int skillListID : HeroFight->SkilledID[size_t(CurStar - 1)]) {
            for (const SkillCfg* row : GetSkillCfg(skillListID)) {
                // One list id may stand for several rows. AddSkill can return null, and then there
                // is nothing to mark as a bond skill.
                BaseSkill* skill = SkillComponent->AddSkill(row->ID, false);
                if (skill && IsBondSkill(Camp, row->ID)) SkillComponent->MarkBondingSkill(*skill);
            }
        }
    }
    // Leader skills depend on this flag alone and not on the star.
    if (!HeroData->LeaderSkillActive) return;
    for (const SkillCfg* row : GetSkillCfg(HeroFight->LeaderSkilledID)) SkillComponent->AddSkill(row->ID, false);
}

void HeroEntity::OnRelease() {
    IsActive = false;
    ShowEventFlag(false);
    // The manager may be gone already, in which case the effect is left alone.
    if (EffectManager* effects = EffectManager::Ins()) effects->ReleaseEffect(ParrotEffectNode);
    CombatEntity::OnRelease();
}

// The number of star models sets the top: with five of them, star 5 is the highest.
bool HeroEntity::IsMaxLv() const { return CurStar >= int(HeroFight->HeroStarModel.size()); }

BattleBlock* HeroEntity::GetBlock() const {
    MapSystemBase* map = Battle->GetMapSystem();
    return map && BlockIndex != NoBlock ? map->GetTileBlocksByCamp(Camp).GetBlock(BlockIndex) : nullptr;
}

void HeroEntity::UpdateScale(float otherRate) { AnimatorComponent->SetModelScale(*HeroFight, CurStar, otherRate); }

CombatEntity* HeroEntity::ChangeStarLv(int offset) {
    // A retired hero still knows his cell, but another may stand there by now.
    BattleBlock* block = offset == 0 ? nullptr : GetBlock();
    // An offset of 0 also ends here, because it leaves the block null.
    if (!block || block->HeroEntity != this) return this;
    // A card may have given his kind away. Then nobody could take his place, so he stays as he is.
    const Opponent* side = Battle->GetCombatant(Camp);
    if (!side || !side->GetHeroData(ID)) return this;
    HeroOperateSystemBase& operations = *Battle->GetHeroOperateSystem();
    // The cell must be emptied first, since PlaceHero refuses a taken one. Success releases this
    // hero, yet his CurStar and ID are read below, so a release must leave them intact.
    if (!operations.HeroReplace(Camp, *block)) return this;
    HeroEntity* hero =
        operations.PlaceHero(*block, {.Star = std::clamp(CurStar + offset, 1, MaxHeroStar), .HeroId = ID});
    return hero ? hero : this;
}

void HeroEntity::PauseBattle() {
    CombatEntity::PauseBattle();
    // The skill AI and the buffs are paused in addition to what the base class pauses. The pointer
    // is set in OnInit, which must have run.
    _skillAI->OnPause();
    BuffComponent->OnPause();
}

void HeroEntity::UnPauseBattle() {
    CombatEntity::UnPauseBattle();
    _skillAI->OnUnPause();
    BuffComponent->OnUnPause();
}

void HeroEntity::OnTakeHurt() {
    if (IsDead()) StateComponent->SetState(StateType::Death);
}

void HeroEntity::OnFrostbite(float /*oldValue*/, float newValue) {
    // The cell is marked while the value is above zero and cleared at zero. A hero without a cell
    // changes nothing.
    if (BattleBlock* block = GetBlock()) block->UpdateFrostbiteState(newValue > 0);
}

void HeroEntity::SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) {
    SetHeroAttributeEffectState(attrType, isEnable, effectId);
}

}   // namespace game::battle
