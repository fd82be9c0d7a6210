/*
 * Checks the helpers for scenes, nodes, cameras, materials, lists and chances against small worlds
 * built by hand. Most tests run on the light PlayerFixture and create just the nodes, cameras or
 * images they need. The last one enters the city through GameDriver, because it works with the
 * main camera and with sprites found by name.
 */
#include "ui_common/tools/SceneTools.h"

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/tool/MapData.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "tests/data/PlayerFixture.h"
#include "ui_common/tools/RandomChoice.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/Sprites.h"
#include "ui_common/tools/UiPlaces.h"

using namespace game;
using namespace game::CommonTools;
using engine::Node;
using engine::Scene;
using engine::Vector3;

namespace {

// Hands PlayerFixture an empty list, as these tests need no table rows of their own.
struct SceneTools : PlayerFixture {
    SceneTools() : PlayerFixture({}) {}
};

}   // namespace

TEST_F(SceneTools, ScenesAreKnownByName) {
    // The first element is spelled out as std::pair to fix the element type, so that the others
    // can be bare braces.
    for (const auto& [name, number] : {std::pair("Main", 1), {"XGame", 2}, {"SandBox", 0}}) {
        EnterScene(name);
        EXPECT_EQ(GetCurScene(), number);
        EXPECT_EQ(IsSBEditorScene(), number == 0);
    }
}

TEST_F(SceneTools, APathIsFoundAtAnyDepth) {
    Node& ship = Scene::Create("ship");
    Node& deck = Scene::Create("deck", &ship);
    Node& mast = Scene::Create("mast", &deck);
    Node& flag = Scene::Create("flag", &mast);
    const MapItem& item = flag.Add<MapItem>();
    // The path may start below the root's direct children: mast is a grandchild of ship.
    EXPECT_EQ(FindChild(ship, "mast/flag"), &flag);
    EXPECT_EQ(FindChild<MapItem>(ship, "flag"), &item);
    // The mast exists but has no MapItem itself, and the one on its child flag doesn't count.
    EXPECT_FALSE(FindChild<MapItem>(ship, "mast"));
    // The root is not a candidate in its own search.
    EXPECT_FALSE(FindChild(ship, "ship"));
}

TEST_F(SceneTools, ACircleOfPointsAndTheBoxAroundIt) {
    const Vector3 center{1, 2, 3};
    std::vector<const Node*> buoys;
    for (const Vector3 point : GenerateRandomPositions(center, 2, 4)) {
        Node& buoy = Scene::Create("buoy");
        buoy.SetPosition(point);
        buoys.push_back(&buoy);
    }
    // The points begin at the center's right and go round in the plane of x and y: the second is
    // the first turned by 90 degrees about z.
    EXPECT_EQ(buoys.at(1)->Position(), center + RotateVector({2, 0, 0}, 90, {0, 0, 1}));
    // Without the last buoy the points are (3, 2), (1, 4) and (-1, 2). Their box is 4 wide and 2
    // high, and its center lies at y = 3, not at the circle's 2.
    buoys.pop_back();
    const PositionBox box = GetTransList_CenterForPosition(buoys);
    EXPECT_EQ(box.Center, (Vector3{1, 3, 3}));
    EXPECT_NEAR(box.Width, 4, 1e-5);
    EXPECT_NEAR(box.Height, 2, 1e-5);
    EXPECT_TRUE(GenerateRandomPositions(center, 2, -1).empty());
}

TEST_F(SceneTools, TheCameraStaysWithinTheBoundsOfItsZoom) {
    auto& camera = Scene::Create("camera").Add<engine::Camera>();
    camera.Size = 6.5f;
    // Only x and y are limited; z comes back as it was given.
    EXPECT_EQ(SimTools::OnCheckCameraEdge({99, 99, -7}), (Vector3{29.59f, 12.86f, -7}));
    EXPECT_EQ(SimTools::OnCheckCameraEdge({-99, -99, 0}), (Vector3{-19.71f, -11.505f, 0}));
    camera.Size = 19;   // the top is now below the bottom
    // With crossed limits no y satisfies both, so this pins down the one result that callers get.
    EXPECT_NEAR(SimTools::OnCheckCameraEdge({}).y, 8.52f, 1e-4);
    // Here x and z pass unchanged, and y is kept between 0.2 and 4.5.
    EXPECT_EQ(SimTools::OnCheckRelicCameraEdge({9, 9, 9}), (Vector3{9, 4.5f, 9}));
    EXPECT_EQ(SimTools::OnCheckRelicCameraEdge({}), (Vector3{0, 0.2f, 0}));
}

TEST_F(SceneTools, ACameraIsCapturedInPart) {
    auto& camera = Scene::Create("camera").Add<engine::Camera>();
    camera.Background = engine::Black;
    // White, one unit wide and high, with its lower left corner in the middle of the screen.
    const auto white = std::make_shared<const engine::Image>(engine::Pixels(100, 100, 0xffffffff));
    auto& sail = Scene::Create("sail").Add<engine::SpriteRenderer>();
    sail.Sprite = std::make_shared<const engine::Sprite>(white, engine::Rect{0, 0, 100, 100}, engine::Vector2{0, 0});
    sail.Object().SetPosition({0, 0, 1});

    // The rectangle's numbers are edges, not a corner and a size: from x - 20 to x + 20 makes a
    // picture 40 wide. The middle of the screen thus falls on (20, 10) of the picture.
    const int x = camera.PixelWidth() / 2, y = camera.PixelHeight() / 2;
    const engine::ImagePtr seen = CaptureCamera(&camera, {x - 20, y - 10, x + 20, y + 10});
    ASSERT_TRUE(seen);
    EXPECT_EQ(seen->Width(), 40);
    EXPECT_EQ(seen->Height(), 20);
    // Rows count from the top, so (30, 4) is right of and above the middle, inside the white
    // square. The next two points lie to its left and below it.
    EXPECT_EQ(seen->Content().At(30, 4), engine::White);
    EXPECT_EQ(seen->Content().At(10, 4), engine::Black);
    EXPECT_EQ(seen->Content().At(30, 16), engine::Black);
    EXPECT_FALSE(CaptureCamera(nullptr, {0, 0, 40, 20}));
}

TEST_F(SceneTools, AMissingTextureLeavesTheMaterialAlone) {
    const auto sand = std::make_shared<const engine::Image>(engine::Pixels(2, 2));
    // This lookup knows one name and answers null for others, which is how the later paths come to
    // be missing.
    engine::Assets::AddNames<engine::Image>([&](std::string_view name) { return name == "sand" ? sand : nullptr; });
    engine::Material material;
    // The order matters: "sand" sets the texture first, and the two paths after it must leave it
    // in place.
    for (const char* path : {"sand", "", "mud"}) {
        SetMaterial(material, "_MainTex", path);
        EXPECT_EQ(material.Texture("_MainTex"), sand) << path;
    }
}

TEST_F(SceneTools, ListsAndChances) {
    std::vector<int> list{1, 2, 3, 4, 3, 5, 6, 7, 8, 9, 10, 11};
    const std::vector<int> shuffled = UpSetList(list);
    // A shuffle may by chance return the old order. With twelve elements, two of them equal, that
    // happens in 2 of 12! cases, too rare to disturb the test.
    EXPECT_NE(shuffled, list);
    EXPECT_TRUE(std::ranges::is_permutation(shuffled, list));
    list.resize(5);
    ElementToFirst(list, 3);
    // The list has no 99, so this call must change nothing. The call before moved only the first
    // of the two threes.
    ElementToFirst(list, 99);
    EXPECT_EQ(list, (std::vector<int>{3, 1, 2, 4, 3}));
    int hits = 0;
    for (int i = 0; i < 2000; ++i) hits += RandomTrigger(0.25f);
    // 2000 tries at a quarter give 500 on average with a standard deviation of about 19, so 120
    // leaves room for six of them.
    EXPECT_NEAR(hits, 500, 120);
}

TEST(SceneToolsInTheCity, APixelLeadsIntoTheWorldAndANameToItsSprite) {
    GameDriver game;
    game.EnterCity();
    // Goes from the world to a pixel and back, so the test doesn't depend on the screen's size or
    // the camera's place.
    const engine::ScreenPoint pixel = engine::Camera::Main()->WorldToScreen({1, 2, 0});
    EXPECT_LT(Distance(GetWorldPos({pixel.x, pixel.y}), {1, 2, 0}), 0.001);

    auto& renderer = Scene::Create("flag").Add<engine::SpriteRenderer>();
    EXPECT_TRUE(SetSpriteRendererWithAtlas(renderer, "coin", ""));
    EXPECT_TRUE(SetSpriteRendererWithAtlas(renderer, "fx_aim", "Pictures/effects"));
    // The message is announced before the call that is expected to log it.
    ExpectLog("检查图集");
    EXPECT_FALSE(SetSpriteRendererWithAtlas(renderer, "coin", "Pictures/nothing"));
    // The failed call must keep the sprite set by the last successful one.
    EXPECT_EQ(renderer.Sprite, engine::Sprite::Find("fx_aim"));
}
