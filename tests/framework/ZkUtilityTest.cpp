#include "framework/tool/ZkUtility.h"

#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Scene;

TEST(ZkUtility, OnlyObjectsWithoutChildrenTakeTheLayer) {
    FrameworkRun run;
    engine::Node& group = Scene::Create("group");
    engine::Node& fish = Scene::Create("fish", &group);
    auto& sprite = fish.Add<engine::SpriteRenderer>();
    ZkUtility::SetObjectLayer(&group, "Enemy");
    ZkUtility::SetSpriteLayer(&group, "Combat", 7);
    ZkUtility::SetObjectLayer(nullptr, "Enemy");
    EXPECT_EQ(group.Layer(), 0);
    EXPECT_EQ(fish.Layer(), Scene::LayerIndex("Enemy"));
    EXPECT_EQ(sprite.Layer.Name(), "Combat");
    EXPECT_EQ(sprite.SortingOrder, 7);
}

TEST(ZkUtility, RandomPointsLieJustOutsideTheScreen) {
    FrameworkRun run;
    auto& camera = Scene::Create("camera").Add<engine::Camera>();
    for (int i = 0; i < 100; ++i) {
        const auto [x, y, depth] = camera.WorldToScreen(ZkUtility::RandomPointInRectangle(50, 80));
        const auto isOutside = [](float place, float size, float distance) {
            return (place > -distance - 1 && place < 1) || (place > size - 1 && place < size + distance + 1);
        };
        EXPECT_TRUE(isOutside(x, float(camera.PixelWidth()), 50)) << x;
        EXPECT_TRUE(isOutside(y, float(camera.PixelHeight()), 80)) << y;
    }
}
