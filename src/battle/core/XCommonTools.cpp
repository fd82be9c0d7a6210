/*
 * Helpers for positions, table cells, effect roots and texts, which mostly work on their arguments
 * alone. The state they share is the screen's size in world units: UpdateScreenWorldSize measures
 * it and ScreenWorldSize returns it, so it has to be measured again after the camera's view
 * changes.
 */
#include "battle/core/XCommonTools.h"

#include "engine/anim/Skeleton.h"
#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/render/Camera.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/Rows.h"
#include "tables/XLevelCfg.h"
#include "tables/XWaveCfg.h"

namespace game::battle::XCommonTools {

namespace {

engine::PerRun<engine::Vector2> screenWorldSize;

const engine::Skeleton* FirstSkeleton(const engine::Node& object) {
    if (const auto* own = object.Get<engine::Skeleton>()) return own;
    const auto below = object.AllBelow<engine::Skeleton>();
    return below.empty() ? nullptr : below.front();
}

template <class Number>
std::vector<KFValue> ToKFValues(CfgArray<CfgArray<Number>> rows) {
    std::vector<KFValue> values;
    for (const CfgArray<Number> row : rows) {
        // A malformed row still takes its place in the result, so the indexes match those of the
        // cell.
        values.push_back(row.size() == 3 ? KFValue{engine::ToInt(row[0]), engine::ToInt(row[1]), float(row[2])}
                                         : KFValue{});
    }
    return values;
}

}   // namespace

engine::Vector2 ScreenWorldSize() { return *screenWorldSize; }

void UpdateScreenWorldSize() {
    const engine::Camera* camera = engine::Camera::Main();
    // Without a main camera the last measurement stays in force.
    if (!camera) return;
    // Subtracts opposite corners of the screen. The differences in x and y are its width and
    // height as long as the camera isn't turned.
    const engine::Vector3 diagonal = camera->ScreenToWorld({0, float(camera->PixelHeight())}) -
                                     camera->ScreenToWorld({float(camera->PixelWidth()), 0});
    *screenWorldSize = {std::abs(diagonal.x), std::abs(diagonal.y)};
}

void UpdateFollowEffectRootDir(engine::Node* displayObject) {
    engine::Node* root = displayObject ? displayObject->Child("FollowEffectRoot") : nullptr;
    if (!root) return;
    const engine::Skeleton* skeleton = FirstSkeleton(*displayObject);
    // The skeleton's flip and the object's flip cancel out: -1 times -1 faces forward again.
    const float facing = (skeleton ? skeleton->ScaleX() : 1) * displayObject->LocalScale().x;
    // Taking the size without its sign makes repeated calls give the same result.
    const float width = std::abs(root->LocalScale().x);
    root->SetLocalScale({facing < 0 ? -width : width, 1, 1});
}

engine::Vector3 AmendPosInSreen(engine::Vector3 position) {
    return {std::clamp(position.x, -4.f, 4.f), position.y, position.z};
}

engine::Vector3 GetRoundRandomPos(engine::Vector3 position, float radius) {
    return position + (engine::SharedRandom().InDisc() * radius).WithZ();
}

engine::Vector3 GetRoundRandomPos2(engine::Vector3 position, float maxRadius, float minRadius) {
    engine::Rng random;
    // Adds two steps in independent directions, so with radii 5 and 2 the point lies 3 to 7 away.
    const engine::Vector2 outer = random.Direction() * maxRadius;
    return position + (outer + random.Direction() * minRadius).WithZ();
}

std::string Vector3IntToString(int x, int y, int z) { return fmt::format("{}_{}_{}", x, y, z); }

std::vector<KFValue> FormatKFValue(CfgArray<CfgArray<int>> rows) { return ToKFValues(rows); }

std::vector<KFValue> FormatKFValue(CfgArray<CfgArray<float>> rows) { return ToKFValues(rows); }

std::optional<std::vector<const XWaveCfg*>> GetLevelWaves(int levelId) {
    const auto* level = FindRow<XLevelCfg>(levelId);
    if (!level) return std::nullopt;
    std::vector<const XWaveCfg*> waves;
    for (const XWaveCfg& wave : AllRows<XWaveCfg>())
        if (wave.WaveID == level->WaveId) waves.push_back(&wave);
    // A known level without waves gives an empty list, not nullopt.
    return waves;
}

int GetWeight(int baseWeight, int lucky, CfgArray<int> luckyConst, int index) {
    // With constants {1, 2, 3, 10, 4} and luck 12 the surplus is (12 - 10) * 4 = 8. Quality 0
    // loses 12 * 6 + 8 = 80, while qualities 1 to 3 gain 12, 24 and 36 + 8 = 44, so the total is
    // kept.
    const int surplus = std::max(lucky - luckyConst[3], 0) * luckyConst[4];
    // Once this weight reaches 0 the others still grow, and the total grows with them.
    if (index == 0) return std::max(baseWeight - lucky * (luckyConst[0] + luckyConst[1] + luckyConst[2]) - surplus, 0);
    if (index < 0 || index > 3) return baseWeight;
    return baseWeight + lucky * luckyConst[size_t(index) - 1] + (index == 3 ? surplus : 0);
}

void AddSpecialDes(CfgArray<int> special, std::vector<std::string>& texts) {
    if (special.empty()) return;
    std::string text(LanguageManager::Ins().GetString(fmt::format("XEquip_Special_{}", special.back())));
    if (!text.empty()) texts.push_back(std::move(text));
}

std::string GetUtcNowTimeStamp() {
    return std::to_string(engine::Clock::DeviceNowMs() + int64_t(engine::Clock::ZoneOffsetSeconds()) * 1000);
}

}   // namespace game::battle::XCommonTools
