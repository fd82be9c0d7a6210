/*
 * Carries a monster through its life: activation, attribute set-up, entry to the board,
 * knock-backs, shields and release. OnInit adds the components, and OnActive and OnRelease put
 * them and the fields back so that the object can serve again. Both ConfigAttrFrom... methods go
 * through ConfigAttr and differ in the function that supplies inherited values. Attribute writes
 * pass through AmendmentAttribute, which overrides the value, so the order of steps decides the
 * result: row, quality factor, then current life. The skill AI stays off from OnCreated until
 * OnBorn.
 */
#include "battle/entity/MonsterEntity.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectHelper.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/display/UIComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "data/hero/HeroData.h"
#include "data/items/ItemEffects.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"
#include "framework/sound/SoundManager.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>
#include <algorithm>

namespace game::battle {

namespace {

using engine::ToInt;

constexpr int bossBornEffect = 182, reappearEffect = 156;
constexpr int silverItemId = 109999;
constexpr float farKnockBack = 100;   // units; longer than any path

// A chance of 2500 succeeds on a draw of 2500 or less.
bool Draw(int chancePer10000) { return chancePer10000 >= engine::SharedRandom().Range(0, 10001); }

// A row's own armour and dodge come on top of what the crew has learned. Any other value replaces the inherited one.
bool AddsToInherited(AttrType type) { return type == AttrType::Shield || type == AttrType::Dodge; }

}   // namespace

MonsterEntity::MonsterEntity(BaseBattle& battle) : CombatEntity(EntityType::Monster, battle) {}

MonsterEntity::~MonsterEntity() = default;

void MonsterEntity::OnInit(engine::Node& object, const XMonsterCfg& config) {
    SetConfig(config);
    if (const auto* box = object.Get<engine::BoxCollider>()) ColliderLength = box->Size.Length();
    InitComponents(object);
    DeathComp = &AddComponent<MonsterDeathComponent>();
    // The base class and this class each keep a pointer to the same component. The typed one gives
    // access to what only monsters have, so both must be set together.
    AnimatorComp = MonsterAnimatorComponent = &AddComponent<battle::MonsterAnimatorComponent>();
    MoveComp = MoveComponent = &AddComponent<MonsterMoveComponent>();
    StateComp = StateComponent = &AddComponent<MonsterStateComponent>();
    SkillComponent->AddSkillAI(ESkillAI::Enemy);
    MonsterAnimatorComponent->SetIdle();
}

void MonsterEntity::SetConfig(const XMonsterCfg& config) {
    Config = &config;
    ID = config.ID;
    // A type outside the range from Monster to Boss becomes the nearer end, so IsBoss and the base
    // class see a monster type whatever the table holds.
    Type = EntityType(std::clamp(config.MonsterType, int(EntityType::Monster), int(EntityType::Boss)));
}

void MonsterEntity::OnActive(BaseBattle& battle, const XMonsterCfg& config, engine::Vector3 position, ECamp camp,
                             int ownerInsID) {
    Battle = &battle;
    Camp = camp;
    OwnerInsID = ownerInsID;
    // This must come before SetEntity, which copies ID into the component's Cid.
    SetConfig(config);
    CombatEntity::OnActive();
    AttrComponent->Reset();
    IsBorn = IsSwallowed = IsSwallowing = HasInheritedLife = false;
    CanBeAttacked = IsActive = true;
    CurrHP = Quality = TreasureCount = 0;
    if (GetCollider()) GetCollider()->SetEnabled(true);
    SetLocalScale({config.Scale, config.Scale, config.Scale});
    // The scene object may have served an earlier life, so it is bound again, and colliders that
    // ask EntityOf find this one with its present IDs.
    EntityObj->Get<MonoComponent>()->SetEntity(this);
    EntityObj->SetPosition(position);
    EntityObj->SetShown(true);
    StateComponent->Reset();
    MoveComponent->Reset();
    DeathComp->Reset();
    UIComponent->SetBubbleActive(false);
}

void MonsterEntity::OnCreated() {
    if (!EntityObj) return;
    IsBorn = false;
    ShowAimEffect(false);
    // The monster waits in its prepared state without using skills. OnBorn switches the AI on.
    SkillComponent->SetAIActive(false);
    StateComponent->SetState(StateType::Perpare);
    OnUpdateShieldNum();
    ShowEventFlag(false);
}

void MonsterEntity::OnBorn() {
    MapSystemBase* map = Battle->GetMapSystem();
    // Without a map or a scene object nothing has changed yet, and IsBorn stays false.
    if (!map || !EntityObj) return;
    MoveComponent->InitPaths();
    IsBorn = true;
    SetBornShow();
    const bool isPlayers = Camp == ECamp::Player;
    EntityObj->SetPosition((isPlayers ? map->HeroSpawnPos() : map->EnemySpawnPos()).WithZ());
    map->PlayBornAnimation(Camp);
    MonsterAnimatorComponent->SetAnimatorDir(AnchorPosition() + engine::Vector3{isPlayers ? 1.f : -1.f, 0, 0});

    // Cooldowns are set up, and the cards have handled the birth, before the AI is switched on
    // below.
    InitSkillCD();
    Battle->Context.Cards().MonsterBorned(*this);
    SkillConditionLogic::Ins().MonsterCreateEndByTime(this);
    EntityObj->SetShown(true);
    Spawn(*this, MonsterAnimatorComponent->PlayBornAnim());
    StateComponent->SetState(StateType::Move);

    Battle->Listener().UpdateMonsterHP(Camp);
    SkillConditionLogic::Ins().OnMonsterSpawn(this, this);
    SkillComponent->SetAIActive(true);
    ZaveDedi::StrEventMgr().Notify(BattleSkillEvent::OnMonsterBorn, {this});
    TileFloorBuffs.clear();
}

void MonsterEntity::OnRelease() {
    StopFighting();
    SetCanWalk(true);
    if (GetEffectHelper()) GetEffectHelper()->OnRelease();
    ReleaseBornShow();
    ShowEventFlag(false);
    // SetDead lowers this flag for one life. Raising it here keeps the next life from losing its
    // die effect.
    IsNeedShowDieEffect = true;
    TileFloorBuffs.clear();
    Kvs.clear();
    // This drops only the monster's own share. Others that hold the same factors keep them.
    PowerUp = nullptr;
    HPChangeAction = nullptr;
    // A pending action is dropped without being run, so it can't fire in the next life.
    SetTimeCD(0, nullptr);
    CombatEntity::OnRelease();
}

void MonsterEntity::OnDispose() {
    CombatEntity::OnDispose();
    MoveComponent->Clear();
}

void MonsterEntity::ConfigAttrFromHero(const XMonsterCfg& config, int quality, HeroEntity& hero) {
    // Life is read from the hero's MaxHP even when the row asks for HP, so a wounded hero doesn't
    // pass on the wound. ConfigAttr then fills the life up to the final maximum.
    ConfigAttr(config, quality, &hero, true,
               [&](AttrType type) { return hero.GetAttValue(type == AttrType::HP ? AttrType::MaxHP : type); });
}

void MonsterEntity::ConfigAttrFromMoster(const XMonsterCfg& config, int quality, CombatEntity& monster,
                                         HeroEntity* hero, std::span<const float> powerUp, bool isCurrHP) {
    // An empty list would make SetPowerUp store null, but the lambda below reads PowerUp->front().
    // The single factor 1 keeps that read valid and leaves the life as it is.
    static constexpr float unchanged[] = {1};
    SetPowerUp(powerUp.empty() ? unchanged : powerUp);
    // With isCurrHP set, ConfigAttr must not refill the life, or the wounds taken over from the
    // other monster would be lost.
    ConfigAttr(config, quality, hero, !isCurrHP, [&](AttrType type) {
        if (type != AttrType::HP && type != AttrType::MaxHP) return monster.GetAttValue(type);
        // The flag is raised only when the row really inherits life. Configuring a monster from
        // itself doesn't count as inheriting.
        HasInheritedLife = &monster != this;
        // With a factor of 1.5, a source with 200 of 400 life left gives HP 200 * 1.5 = 300 and
        // MaxHP 600 when isCurrHP is set. Otherwise both are asked from MaxHP and give 600.
        return ToInt(PowerUp->front() * float(monster.GetAttValue(isCurrHP ? type : AttrType::MaxHP)));
    });
}

void MonsterEntity::ConfigAttr(const XMonsterCfg& config, int quality, const HeroEntity* hero, bool fillsHP,
                               engine::FunctionRef<int(AttrType)> inherit) {
    SetConfig(config);
    Quality = quality;
    for (const CfgArray<int>& pair : config.Attribute) {
        // An entry must be an {attribute, value} pair. A malformed one is logged and skipped, and
        // the rest of the row still applies.
        if (pair.size() != 2) {
            engine::Log(engine::LogLevel::Error, "XMonsger Attribute Error",
                        fmt::format("{}", fmt::join(pair.begin(), pair.end(), ";")));
            continue;
        }
        const auto type = AttrType(pair[0]);
        // If the source has 20 Shield and 900 MaxHP, a row value of 30 Shield gives 50, a row
        // value of 500 MaxHP stays 500, and a row value of 0 MaxHP gives 900.
        const bool inherits = pair[1] == 0 || AddsToInherited(type);
        AmendmentAttribute(type, float(pair[1] + (inherits ? inherit(type) : 0)));
    }
    // The factor multiplies the value that the loop above has just written, so it has to come
    // after it. A factor of 12000 turns 500 into 12000 / 10000 * 500 = 600.
    if (const CfgArray<int> factor = GetQualityAttr(hero, quality); !factor.empty()) {
        const auto type = AttrType(factor[0]);
        AmendmentAttribute(type, float(factor[1]) / 10000.f * GetAttValueF(type));
    }
    // Filling waits for the quality factor. Done earlier, it would leave the monster short of its
    // raised maximum.
    if (fillsHP) SetCurrentHP2MaxHP();
    AttrComponent->UpdateAllCur2BaseAttr();
    InitAttr(hero);
}

void MonsterEntity::InitAttr(const HeroEntity* hero) {
    SetLocalScale({Config->Scale, Config->Scale, Config->Scale});
    for (const int skillID : Config->SkillID) SkillComponent->AddSkill(skillID, false);
    for (const int skillID : Config->SpecialSkillID) SkillComponent->AddSpecialSkill(skillID);
    // The leader skill needs a hero whose leader skill is active. A monster configured from
    // another monster without a hero gets only the skills of its row.
    if (!hero || !hero->HeroData->LeaderSkillActive) return;
    for (const SkillCfg* row : GetSkillCfg(hero->HeroFight->LeaderSkilledID)) SkillComponent->AddSkill(row->ID, false);
}

void MonsterEntity::SetPowerUp(std::span<const float> powerUp) {
    using Factors = engine::RecycledVector<float>;
    // No factors are stored as null, so a PowerUp that isn't null has at least a first element. A
    // new list is made each time instead of changing the old one, which other monsters may share.
    PowerUp = powerUp.empty() ? nullptr : engine::MakeRecycled<Factors>(powerUp.begin(), powerUp.end());
}

void MonsterEntity::AmendmentAttribute(AttrType type, float value) {
    // The value replaces the attribute's value and isn't added to it. Callers that want to scale
    // must read the old value first.
    AttrComponent->SetValue(type, {.Override = value});
}

void MonsterEntity::SetCurrentHP2MaxHP() { AmendmentAttribute(AttrType::HP, GetAttValueF(AttrType::MaxHP)); }

CfgArray<int> MonsterEntity::GetQualityAttr(const HeroEntity* hero, int quality) {
    // Without a hero the table of the last one is used, which lets ChangeStarLv look up factors
    // when no hero is at hand.
    const HeroFightCfg* table = hero ? hero->HeroFight : _heroStarTable;
    // The cast turns a negative quality into a huge number, so this one comparison rejects both
    // ends of the range.
    if (!table || size_t(quality) >= table->HeroStarAtk.size()) return {};
    _heroStarTable = table;
    return table->HeroStarAtk[size_t(quality)];
}

CombatEntity* MonsterEntity::ChangeStarLv(int offset) {
    if (offset == 0) return this;
    const CfgArray<int> oldRow = GetQualityAttr(nullptr, Quality);
    Quality = std::clamp(Quality + offset, 0, XGameConfig::Monster::TopQuality);
    const CfgArray<int> newRow = GetQualityAttr(nullptr, Quality);
    // Life is rescaled only if both qualities have a factor and the new one applies to MaxHP. The
    // last test prevents a division by zero.
    if (!oldRow.empty() && !newRow.empty() && AttrType(newRow[0]) == AttrType::MaxHP && oldRow[1] != 0) {
        const float ratio = float(newRow[1]) / float(oldRow[1]);
        AmendmentAttribute(AttrType::MaxHP, GetAttValueF(AttrType::MaxHP) * ratio);
        // Going up fills the life, and going down leaves only the ratio's share of the new
        // maximum. From factor 10000 to 20000, a maximum of 400 becomes 800 with 800 life. Back
        // again the ratio is 0.5, so the maximum is 400 and the life 200.
        AmendmentAttribute(AttrType::HP, GetAttValueF(AttrType::MaxHP) * std::min(ratio, 1.f));
    }
    SetBornShow();
    return this;
}

bool MonsterEntity::IsBoss() const { return Type == EntityType::Boss; }

void MonsterEntity::InitSkillCD() { SkillComponent->InitSkillCD(); }

void MonsterEntity::SetLocalScale(engine::Vector3 scale) {
    if (EntityObj) EntityObj->SetLocalScale(scale);
    // The scale is remembered even without a scene object. SetActionBack returns to it after its
    // tweens.
    DefaultScale = scale;
}

void MonsterEntity::SetBornShow() {
    // The old effect goes first, so a change of quality never leaves two on the monster.
    ReleaseBornShow();
    EffectManager* effects = EffectManager::Ins();
    if (!effects) return;
    // The quality is an index into QualityEffectIds below, so it must be kept within the table. A
    // boss has one effect whatever its quality.
    const int quality = std::clamp(Quality, 0, XGameConfig::Monster::TopQuality);
    _bornEffect =
        effects->ShowEffect(IsBoss() ? bossBornEffect : XGameConfig::Monster::QualityEffectIds[quality], EntityObj);
}

void MonsterEntity::ReleaseBornShow() {
    if (EffectManager* effects = EffectManager::Ins()) effects->ReleaseEffect(_bornEffect);
}

void MonsterEntity::HideDecorations() {
    ReleaseBornShow();
    ReleaseAttributeEffects();
    if (GetEffectHelper()) GetEffectHelper()->OnRelease();
    UIComponent->HideBars();
}

void MonsterEntity::SetDead() {
    // The flag must be down before Death runs, or the death would still find the die effect
    // wanted.
    IsNeedShowDieEffect = false;
    DeathComp->Death(DeathType::SystemKilled);
}

void MonsterEntity::SetActionBack(CfgArray<int> repel) {
    // The checks come before any state changes, so a refused knock-back has nothing to undo. A
    // monster whose animator is already playing is left alone, which keeps a second knock-back
    // from starting over the first.
    if (GetAttValue(AttrType::RepelResist) > 0 || repel.size() < 2 || MonsterAnimatorComponent->AnimIsPlaying()) return;
    // The chance is optional: a row of two entries always gets past this line.
    if (repel.size() >= 3 && !Draw(repel[2])) return;
    // Distances are in ten-thousandths, so 25000 moves the monster by 2.5 units. A fourth entry is
    // the chance that it goes back by farKnockBack instead.
    const float distance = repel.size() >= 4 && Draw(repel[3]) ? farKnockBack : float(repel[1]) / 10000.f;

    // The monster can't be attacked from here until it has reappeared. The inner callback undoes
    // both this and the repel flag, so the two must stay paired.
    CanBeAttacked = false;
    MoveComponent->SetRepel(true);
    // Both tweens end with this life.
    MonsterAnimatorComponent->AnimDisappear([this, distance] {
        // The move happens between the two tweens, while the monster has vanished, and before
        // Position() is read for the effect, which therefore shows at the new place.
        MoveComponent->SetLocation(distance);
        if (EffectManager* effects = EffectManager::Ins()) effects->ShowEffect(reappearEffect, Position());
        MonsterAnimatorComponent->AnimAppear([this] {
            EntityObj->SetLocalScale(DefaultScale);   // it may have grown meanwhile
            CanBeAttacked = true;
            MoveComponent->SetRepel(false);
        });
    });
}

void MonsterEntity::SetFrozenState(bool isEnable) {
    // The renderer is off while frozen. Thawing turns it on again but sets no state, so the
    // monster's next state has to come from elsewhere.
    if (GetMeshRenderer()) GetMeshRenderer()->SetEnabled(!isEnable);
    if (isEnable) StateComponent->SetState(StateType::Idle);
}

void MonsterEntity::SetPetrifactionState(bool isEnable) {
    if (isEnable) StateComponent->SetState(StateType::Idle);
}

void MonsterEntity::UpdateTileFloorBuff(int effectGroup, TileFloorBuffEntry buff) {
    // The group's old buff is ended first. Overwriting the entry would lose its BuffID, and the
    // buff could no longer be removed through its group.
    RemoveTileFloorBuff(effectGroup);
    const int buffID = buff.BuffID;
    TileFloorBuffs.Set(effectGroup, std::move(buff));
    AddBuff(buffID, this, this);
}

void MonsterEntity::RemoveTileFloorBuff(int effectGroup) {
    const TileFloorBuffEntry* entry = TileFloorBuffs.Find(effectGroup);
    if (!entry) return;
    // The ID is copied because the entry belongs to the map and is gone after Remove.
    const int buffID = entry->BuffID;
    TileFloorBuffs.Remove(effectGroup);
    BuffComponent->RemoveBuffByID(buffID);
}

void MonsterEntity::SetTimeCD(int time, engine::Callback<void()> action) {
    // A new countdown replaces a running one, whose action is then never called. A time below 1
    // doesn't start at all, because TickTimeCD ignores it.
    _timeCD = time;
    _timeCDAction = std::move(action);
}

void MonsterEntity::TickTimeCD(int offsetTime) {
    if (_timeCD < 1) return;
    _timeCD -= offsetTime;
    // With a time of 300 and steps of 100, the action runs on the third step. The field is emptied
    // before the call, so the action runs once and may itself start a new countdown.
    if (_timeCD <= 0 && _timeCDAction) std::exchange(_timeCDAction, nullptr)();
}

void MonsterEntity::PauseBattle() {
    CombatEntity::PauseBattle();
    SkillComponent->OnPause();
    BuffComponent->OnPause();
    MoveComponent->GameStatePlaying = false;
}

void MonsterEntity::UnPauseBattle() {
    CombatEntity::UnPauseBattle();
    SkillComponent->OnUnPause();
    BuffComponent->OnUnPause();
    MoveComponent->GameStatePlaying = true;
}

void MonsterEntity::OnTakeHurt() {
    ShowFlash();
    if (HPChangeAction) HPChangeAction(GetAttValue(AttrType::HP));
}

void MonsterEntity::PlayHitAnimation() { MonsterAnimatorComponent->SetHit(); }

void MonsterEntity::OnUpdateShieldNum() {
    const bool blocksHits = GetAttValue(AttrType::ShieldNumb) > 0;
    if (GetEffectHelper()) GetEffectHelper()->ShowShieldEffect(blocksHits, Config->Scale);
    // The two shield effects depend on each other: when the last blocked hit is used up, a
    // remaining ShieldHP has to become visible, so both are refreshed.
    OnUpdateShieldHp();
}

void MonsterEntity::OnUpdateShieldHp() {
    // The shield that blocks whole hits takes precedence. ShieldHP is shown only when ShieldNumb
    // is below 1.
    const bool isShown = GetAttValue(AttrType::ShieldHP) > 0 && GetAttValue(AttrType::ShieldNumb) < 1;
    if (GetEffectHelper()) GetEffectHelper()->ShowShieldNumEffect(isShown, Config->Scale);
}

void MonsterEntity::OnPoisoning(float /*oldValue*/, float newValue) {
    SkillConditionLogic::Ins().OnMonsterPoisoning(this, newValue);
}

void MonsterEntity::SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) {
    CombatEntity::SetAttributeEffectState(attrType, isEnable, effectId);
    if (attrType == AttrType::Frozen) SetFrozenState(isEnable);
}

void MonsterEntity::IniMonsterData(std::span<const KFValue> kvs, std::span<const float> powerUp) {
    MoveComponent->InitPaths();
    Kvs = {kvs.begin(), kvs.end()};
    SetPowerUp(powerUp);
    AttrComponent->CulLevelValue(powerUp);
    for (const KFValue& kfv : Kvs) AttrComponent->CulAttrValues(kfv);
    AttrComponent->UpdateAllCur2BaseAttr();
    AttrComponent->SetBaseValue(AttrType::HP, GetBaseValueF(AttrType::MaxHP));
    // The battle's correction is applied before the life is filled, so both agree: a maximum of
    // 1000 with a correction of 0.8 gives 800 of 800.
    AmendmentAttribute(AttrType::MaxHP, GetAttValueF(AttrType::MaxHP) * Battle->MonsterHpCorrection);
    SetCurrentHP2MaxHP();
}

void MonsterEntity::CoinFlyToAccount(engine::Vector3 startPos, engine::Callback<void()> onArrived) {
    const engine::Camera* camera = engine::Camera::Main();
    // Without a main camera no coin flies, and onArrived is dropped without being called. Callers
    // can't rely on it to book the coin.
    if (!camera) return;
    const engine::ScreenPoint onScreen = camera->WorldToScreen(startPos);
    ItemEffects::Ins().Fly({.StartPos = CommonTools::ScreenPosToUIScreenPos({onScreen.x, onScreen.y}),
                            .Id = silverItemId,
                            .Num = 1,
                            .IsScale = true,
                            .ScaleValue = 1,
                            .IsUpSpring = true,
                            .callback = std::move(onArrived)});
    SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
}

}   // namespace game::battle
