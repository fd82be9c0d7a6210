#include "battle/bullet/ShootManager.h"

#include "battle/bullet/EarlyWarning.h"
#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/bullet/PooledWarnings.h"
#include "battle/bullet/hit/ThrownBullet.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/BattleProbe.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "engine/scene/Scene.h"
#include "tables/EffectCfg.h"

namespace game::battle {

using engine::Scene;

namespace {

// Returns null if the template is missing or lacks the component.
template <class T>
T* Instantiate(std::string_view path, engine::Node& parent) {
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* asset = assets ? assets->GetAssets<engine::Template>(path) : nullptr;
    if (!asset || !asset->Root().template Get<T>()) return nullptr;
    return Scene::Copy(*asset, &parent).template Get<T>();
}

}   // namespace

ShootManager::~ShootManager() { Clear(); }

engine::Task<> ShootManager::Shoot(std::shared_ptr<BaseSkill> skill) {
    if (!CheckNewSkill(*skill)) co_return;
    NewBulletGroup* group = GetbulletGroup(*skill, skill->GetBulletCfg());
    if (!group || !group->Init(skill)) co_return;

    const int delayMs = skill->GetDelayShotTimeCfg() >= 1 ? skill->AtAttackSpeed(skill->GetDelayShotTimeCfg()) : 0;
    co_await NewBulletGroup::DoFire(group, delayMs);
    skill->TickBulletConfigIndex();
}

SkillWarning* ShootManager::CreateWarning(const EffectCfg& effect) {
    EarlyWarning* marker = Instantiate<EarlyWarning>(effect.Path, Scene::FindOrCreate("EarlyWarningRoot"));
    if (marker) marker->Hide();
    return marker;
}

void ShootManager::BindEffect(engine::Node& effectObject, std::shared_ptr<BaseSkill> skill) {
    auto* bullet = effectObject.Get<ThrownBullet>();
    if (!bullet) return;
    BattleProbe::Ins().ShotFired(effectObject);
    bullet->Init(std::move(skill));
}

bool ShootManager::CheckNewSkill(BaseSkill& skill) { return skill.GetBulletCfg().starts_with("N_"); }

void ShootManager::Clear() {
    for (const Entry& entry : std::exchange(_groups, {}))
        if (entry.Group) entry.Group->Park();
    if (GlobalShotManager* shots = GlobalShotManager::Existing()) shots->Clear();
    if (GlobalShotBank* bank = GlobalShotBank::Existing()) bank->ClearBank();
    if (WarningPool* warnings = WarningPool::Existing()) warnings->Clear();
}

NewBulletGroup* ShootManager::GetbulletGroup(const BaseSkill& skill, std::string_view name) {
    Entry* parked = nullptr;
    for (Entry& entry : _groups) {
        if (!entry.Group || entry.Name != name) continue;
        if (entry.OwnerInsID == skill.Owner->InsID && entry.SkillID == skill.ID) return entry.Group.Get();
        if (!parked && entry.Group->IsParked()) parked = &entry;
    }
    if (parked) {
        parked->OwnerInsID = skill.Owner->InsID;
        parked->SkillID = skill.ID;
        return parked->Group.Get();
    }

    NewBulletGroup* group = CreateBulletGroup(PathConfig::GetBuiltGroupPath(name));
    if (group) _groups.push_back({skill.Owner->InsID, skill.ID, std::string(name), group});
    return group;
}

NewBulletGroup* ShootManager::CreateBulletGroup(std::string_view path) {
    return Instantiate<NewBulletGroup>(path, GlobalShotManager::Instance().ShotRoot());
}

}   // namespace game::battle
