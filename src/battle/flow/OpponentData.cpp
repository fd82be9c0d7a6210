#include "battle/flow/OpponentData.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "engine/core/Log.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Compression.h"
#include "engine/json/Json.h"
#include "tables/SkillCfg.h"

#include <algorithm>
#include <stdexcept>

namespace game::battle {
namespace {

std::vector<int> IdsOf(const SkillComponent::SkillList& skills) {
    std::vector<int> ids;
    for (const auto& skill : skills) ids.push_back(skill->Config().ID);
    return ids;
}

}   // namespace

OpponentHero& Oppoents::Add(CombatEntity& entity, int maxHP) {
    const SkillComponent& skills = SkillComponent::Of(entity);
    OpponentHero hero{entity.ID,
                      entity.Quality,
                      entity.Type,
                      IdsOf(skills.Skills()),
                      IdsOf(skills.SpecialSkills()),
                      IdsOf(skills.PassiveSkills()),
                      {}};
    for (const AttributeValue& attribute : entity.AttrComponent->AttrSet.Attrs()) {
        const AttrType type = attribute.Name();
        if (std::ranges::count(_culledAttr, int(type)) > 0) continue;
        const bool isLife = type == AttrType::HP || type == AttrType::MaxHP;
        hero.Attribute.Set(int(type), isLife && maxHP >= 0 ? maxHP : engine::ToInt(attribute.CurValue()));
    }
    return _opponents.emplace_back(std::move(hero));
}

std::string Oppoents::ToJSON() const { return engine::ToBase64(engine::Gzip(engine::ToJsonText(*this))); }

void OpponentData::Deserialize(std::string_view svrData) {
    const std::optional<std::string> packed = engine::FromBase64(svrData);
    const std::optional<std::string> text = packed ? engine::Gunzip(*packed) : std::nullopt;
    if (!text) throw std::runtime_error("the opponent's snapshot is damaged");
    const std::optional<engine::Json> json = engine::ParseJson(*text);
    if (!json || !json->is_object()) return engine::Log(engine::LogLevel::Error, "Deserialize OpponentData error");
    Body = engine::FromJson<Oppoents>(*json);
}

}   // namespace game::battle
