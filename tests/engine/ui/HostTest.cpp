// What lies between the UI and the scene.
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"

using namespace engine;

namespace {

class Hosts : public UiFixture {};

TEST_F(Hosts, ShowTheirObjectWhileTheyCanBeSeen) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <component name="page" fill="yes"><graph name="effect" left="100" top="100"/></component></window></package>)");
    auto& graph = main.Get<Graph>("page/effect");
    Ref<Node> first = Scene::Create("first"), second = Scene::Create("second");
    EXPECT_FALSE(graph.Host(first.Get()));
    EXPECT_TRUE(first->IsHosted());
    graph.SetVisible(false);
    EXPECT_FALSE(first->Shown());
    graph.SetVisible(true);
    EXPECT_TRUE(first->Shown());
    main.Child("page")->SetVisible(false);
    Frames();
    EXPECT_FALSE(first->Shown());
    main.Child("page")->SetVisible(true);
    Frames();
    EXPECT_TRUE(first->Shown());

    EXPECT_EQ(graph.Host(second.Get()), first.Get());
    EXPECT_FALSE(first->IsHosted());
    EXPECT_FALSE(first->Shown()) << "a camera would draw it a hundred times too large";
    EXPECT_EQ(graph.Hosted(), second.Get());
    main.Dispose();
    Frames();
    EXPECT_TRUE(first);
    EXPECT_FALSE(second);
}

TEST_F(Hosts, APanelShowsItsComponentWithItsObject) {
    UiPackage::Add("Loading", R"(<package><window name="Main"><text name="version"/></window></package>)",
                   "Loading.xml");
    Node& node = Scene::Create("Loading");
    UiComponent* content = node.Add<UiPanel>().Show("Loading");
    ASSERT_TRUE(content);
    EXPECT_TRUE(content->IsOnRoot());
    UiRoot::Get().FitTo(1080, 2340);
    EXPECT_EQ(content->Height(), 2340);
    node.SetShown(false);
    EXPECT_FALSE(content->IsOnRoot());
    node.SetShown(true);
    EXPECT_TRUE(content->IsOnRoot());
    const Ref<UiComponent> remembered = content;
    Scene::Destroy(&node);
    Frames();
    EXPECT_FALSE(remembered);
}

TEST_F(Hosts, TweensMoveObjectsAndEndWithThem) {
    UiComponent& main =
        Show(R"(<package><window name="Main"><image name="coin" picture="🪙" size="10 10"/></window></package>)");
    UiObject& coin = *main.Child("coin");
    TweenPosition(coin, {100, 50}, 0.1f).OnDone(Note("there"));
    TweenPosition(coin, Axis::Y, 200, 0.1f);
    TweenAlpha(coin, 0, 0.1f);
    Frames(10);
    EXPECT_EQ(coin.Position(), (Vector2{100, 200}));
    EXPECT_EQ(coin.Alpha(), 0);
    TweenScale(coin, 2, 1).OnDone(Note("never"));
    coin.Dispose();
    Frames(70);
    EXPECT_EQ(notes, "there ");
}

TEST_F(Hosts, PointsOfTheScreenLeadIntoTheWorld) {
    auto& camera = Scene::Create("camera").Add<Camera>();
    camera.Size = 9.6f;
    const Vector3 corner = UiRoot::Get().ToWorld({1080, 1920});
    EXPECT_NEAR(corner.x, 5.4f, 0.001f);
    EXPECT_NEAR(corner.y, -9.6f, 0.001f);
    EXPECT_NEAR(UiRoot::Get().FromWorld({-5.4f, 9.6f, 0}).Length(), 0, 0.1f);
}

}   // namespace
