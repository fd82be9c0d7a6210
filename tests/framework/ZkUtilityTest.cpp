#include "framework/tool/ZkUtility.h"

#include "engine/math/Bezier.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"
#include "framework/extension/SceneObject_Extension.h"
#include "framework/settings/PlayerPrefsHelp.h"
#include "framework/tool/MapData.h"
#include "framework/tool/SerializationTool.h"
#include "framework/tool/VectorTool.h"
#include "support/TempFolder.h"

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

TEST(ZkUtility, Geometry) {
    using engine::Vector2, engine::Vector3;
    FrameworkRun run;
    EXPECT_EQ(VectorTool::Get2DirByAngle(1.5707963f), (Vector2{0, 1}));
    EXPECT_EQ(VectorTool::Get2DVectical({3, 4}, false), (Vector2{-4, 3}));
    EXPECT_EQ(VectorTool::Get2DVectical({3, 4}, true), (Vector2{-0.8f, 0.6f}));
    EXPECT_EQ(VectorTool::Get2DVectical({}, true), Vector2());
    EXPECT_EQ(engine::BezierPoint(0.5f, {{0, 0}, {0, 8}, {8, 8}, {8, 0}}), (Vector3{4, 6}));
    EXPECT_EQ(engine::BezierPoint(2, {{0, 0}, {1, 3}}), (Vector3{2, 6}));
    const Vector3 origin{5, -2, 1};
    EXPECT_NEAR(PlaneDistance(ZkUtility::RandomPointInCircle(origin, 3), origin), 3, 1e-4);

    engine::Node& ship = Scene::Create("ship");
    engine::Node& sailor = Scene::Create("sailor", &ship);
    ship.SetPosition(origin);
    ResetTransform(sailor, true);
    EXPECT_EQ(sailor.Position(), Vector3());
    ResetTransform(sailor, false);
    EXPECT_EQ(sailor.Position(), origin);
}

TEST(SerializationTool, AMapComesBackAndBrokenBytesThrow) {
    using namespace SerializationTool;
    MapData map;
    map.bg = "reef";
    map.traps = {{.x = 1.5f, .sz = 2, .id = "spikes"}};
    const std::string bytes = EnCode(map);
    EXPECT_EQ(engine::ToJsonText(DeCode<MapData>(bytes)), engine::ToJsonText(map));
    EXPECT_THROW(DeCode<MapData>(bytes.substr(0, bytes.size() - 1)), std::invalid_argument);
    EXPECT_EQ(EnCode(std::optional<MonsterGroup>()), "");
    EXPECT_EQ(DeCode<MapData>("").portalPos, (std::vector<float>{0, 0, 0}));
}

TEST(PlayerPrefsHelp, TextFilesAreEncipheredOnlyWhenAsked) {
    const TempFolder folder;
    const std::string file = folder / "note";
    for (const bool encipher : {false, true}) {
        ASSERT_TRUE(PlayerPrefsHelp::CreateTextFile(file, "ahoy!", encipher));
        EXPECT_EQ(PlayerPrefsHelp::LoadTextFile(file, encipher), "ahoy!");
        EXPECT_NE(PlayerPrefsHelp::LoadTextFile(file, !encipher), "ahoy!");
    }
    EXPECT_FALSE(PlayerPrefsHelp::LoadTextFile(folder / "missing", false));
}
