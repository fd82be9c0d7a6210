/*
 * Replaces a buff row that asks for a random attribute with one that names a concrete attribute
 * and its amount. BaseBuff::CheckRandomParam calls it with the caster's attributes.
 */
#include "battle/entity/attribute/RandomAttr.h"

#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/math/Random.h"
#include "tables/AttributeCfg.h"

#include <cmath>

namespace game::battle {
namespace {

// AttributeCfg::Flag.
constexpr int isRate = 0, isAmount = 1;

// The pointers lead into the attribute set itself, so they hold only while that set is unchanged.
std::vector<const AttributeValue*> Drawable(const AttributeComponent& attributes) {
    std::vector<const AttributeValue*> drawable;
    for (const AttributeValue& attribute : attributes.AttrSet.Attrs()) {
        const AttributeCfg* config = attribute.Config();
        if (config && config->IfShow == 1 && attribute.Name() != AttrType::LuckyValue) drawable.push_back(&attribute);
    }
    return drawable;
}

}   // namespace

std::vector<int> OnRandomAttr(const AttributeComponent* attributes, std::span<const int> row) {
    const auto drawable = attributes ? Drawable(*attributes) : std::vector<const AttributeValue*>();
    if (drawable.empty() || row.size() <= AttrParamIndex::Value) return {row.begin(), row.end()};

    const AttributeValue& drawn = *drawable[size_t(engine::SharedRandom().Range(0, int(drawable.size())))];
    const int flag = drawn.Config()->Flag, value = row[AttrParamIndex::Value];
    std::vector<int> bonus(row.size());
    bonus[AttrParamIndex::Key] = int(drawn.Name());
    // An attribute with another Flag yields a row of its key and zeros.
    if (flag != isRate && flag != isAmount) return bonus;
    // A rate takes the row's value as it is; an amount gets that many ten-thousandths of its
    // current value, rounded down: 255 with a value of 1000 gives 25.
    const double share = std::floor(double(engine::ToInt(drawn.CurValue())) * value / 10'000);
    bonus[AttrParamIndex::Flag] = int(AttrParamFlag::Value);
    bonus[AttrParamIndex::Value] = flag == isRate ? value : engine::ToInt(float(share));
    return bonus;
}

}   // namespace game::battle
