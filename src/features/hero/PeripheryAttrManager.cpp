/*
 * Computes hero attributes on request and keeps one attribute component per uid. The perks of the
 * line-up are collected separately and reused by each UpdateAttr, so they must be collected again
 * after the line-up or its perks change. The getters compute nothing: they return what the last
 * UpdateAttr for that hero left, whatever level and combat type it was given.
 */
#include "features/hero/PeripheryAttrManager.h"

#include "battle/entity/attribute/PeripheryAttrTool.h"
#include "engine/core/Log.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"

namespace game {

using battle::AttributeComponent;
using battle::AttributeValues;
using battle::AttrType;
namespace Tool = battle::PeripheryAttrTool;

namespace {

// Rates count from 0, and the other types from the component's own default. The value is converted
// by ToInt first, so one that differs from the default only before that conversion still counts as
// default.
bool IsDefault(AttrType type, float value) {
    const bool isRate = type >= AttrType::AttributeIncRate && type <= AttrType::AttributeIncRateEnd;
    return engine::ToInt(value) == (isRate ? 0 : AttributeComponent::GetDefaultValue(type));
}

}   // namespace

void PeripheryAttrManager::CalAllHeroSkillListAttr() {
    _skillListIds = Tool::CollectSkillListIds(HeroRoleManager::Ins().GetLineUp());
}

void PeripheryAttrManager::UpdateAttr(std::string_view uid, int lv, battle::CombatType type) {
    const auto hero = HeroSystemManager::Ins().GetHero(uid);
    if (!hero) return engine::Log(engine::LogLevel::Log, "没有找到uid为", uid, "的英雄");

    Tool::Entries entries = Tool::GetHeroEntries(*hero, lv, _skillListIds, HeroRoleManager::Ins().GetLineUp(), type);
    // The technology bonuses count only for the Main combat type. For another type they are left
    // out of the entries.
    if (type == battle::CombatType::Main)
        for (const battle::KFValue& technology : Tool::GetHeroTechAttr()) entries.push_back(technology);

    // A new uid gets an empty entry here, which the next line fills. Later updates recompute the
    // same component, so a pointer from GetAttrComponent stays valid and shows the new values.
    std::unique_ptr<AttributeComponent>& component = _attributeComponentDict[uid];
    if (!component) component = std::make_unique<AttributeComponent>();
    Tool::Recompute(*component, entries);
}

AttributeComponent* PeripheryAttrManager::GetAttrComponent(std::string_view uid) {
    // Find adds nothing for an unknown uid, while the index operator would leave an empty entry
    // behind.
    const auto* component = _attributeComponentDict.Find(uid);
    return component ? component->get() : nullptr;
}

std::optional<AttributeValues> PeripheryAttrManager::GetAllAttrs(std::string_view uid) {
    const AttributeComponent* component = GetAttrComponent(uid);
    if (!component) return std::nullopt;
    AttributeValues values;
    for (const battle::AttributeValue& attribute : component->AttrSet.Attrs())
        values.Set(int(attribute.Name()), attribute.CurValue());
    return values;
}

std::optional<AttributeValues> PeripheryAttrManager::GetAttrDict(std::string_view uid) {
    const std::optional<AttributeValues> all = GetAllAttrs(uid);
    // Nullopt means that the hero was never updated. An empty result means that all his values are
    // defaults.
    if (!all) return std::nullopt;
    AttributeValues changed;
    for (const auto& [id, value] : *all)
        if (!IsDefault(AttrType(id), value)) changed.Set(id, value);
    return changed;
}

}   // namespace game
