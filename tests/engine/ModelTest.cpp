// Templates, clips, skeletons and feedback sequences, as content/models/README.md describes them.
#include "engine/anim/Animator.h"
#include "engine/anim/FeedbackPlayer.h"
#include "engine/anim/Skeleton.h"
#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/draw/picture/PictureLayer.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldContent.h"
#include "engine/render/WorldView.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Scene.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr Color red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

class Gun : public Component {
public:
    TemplatePtr Shot;
    Ref<Node> Muzzle;
};
// Lets templates fill these fields by name. Shot comes first, and a bare text in place of an
// object goes to it.
AUTHORED(Gun, Shot, Muzzle)

// A square of one unit: "f00" is red, and "half" is red on the left and blue on the right.
PicturePtr Square(std::string_view name) {
    std::vector<PictureLayer> layers(name == "half" ? 2 : 1);
    // "#half" is no colour, so value_or makes that layer red.
    layers[0].Fill.Colors = {Color::Parse("#" + std::string(name)).value_or(red)};
    if (name == "half") {
        layers[1].Fill.Colors = {blue};
        // 50 of the picture's 100 pixels are left out on the left, so blue covers the right half.
        layers[1].Inset[0].Units = 50;
    }
    return std::make_shared<Picture>(std::string(name), Picture::Kind::Plain, 100.f, 100.f, layers, true);
}

class ModelTest : public testing::Test {
protected:
    // The members below are already built here, so the camera exists. Kinds and the sprite source
    // must be in place before a template that names them is read.
    ModelTest() {
        AddWorldContent();
        ComponentKinds::Add<Gun>();
        Sprite::SetSource(Square);
        camera.Object().SetPosition({0, 0, -10});
        // Track names are "part:property". Plain values are spread evenly over the length, so
        // Body:Y peaks at 0.2 of 0.4 seconds, while pairs such as [0.3, 0] give their own time.
        Assets::AddBuiltIn("Models/Monster.animation.json", R"({"Clips": {
            "idle": {"Length": 1, "Loop": true},
            "hit": {"Length": 0.4, "Body:Y": [0, 1, 0], "Body:Size": 2, "Body:Squash": [1, 2, 1], "Hat:Turn": [0, 40]},
            "dead": {"Length": 0.4, "Body:Sprite": ["0f0", "00f"], "Hat:Tint": ["#fff", "#000"], ":Alpha": [1, 0],
                     "Hat:Shown": [[0, 1], [0.3, 0]]}},
            "Parameters": {"Hit": "Trigger", "Die": false},
            "States": [{"Name": "idle"}, {"Name": "hit", "Next": [{"To": "idle", "AtEnd": true}]}, {"Name": "dead"}],
            "Anywhere": [{"To": "dead", "When": {"Die": true}}, {"To": "hit", "When": {"Hit": true}}]})");
        Assets::AddBuiltIn("Models/Monster.template.json", R"({
            "Skeleton": {"Skins": {"gold": {"Hat": "ff0"}}}, "Animator": "Models/Monster",
            "BoxCollider": {"Size": [3, 3], "IsTrigger": true}, "Gun": {"Muzzle": "Rig/Body/Hat"},
            "/Rig/Body": {"Position": [1, 0], "SpriteRenderer": "f00",
                          "/Hat": {"Position": [0, 1], "Angles": 10, "SpriteRenderer": "fff"}},
            "/Bar": {"Position": [1, -2], "SpriteRenderer": "0f0@left"}})");
    }

    // The address serves as the template's name too, so the copy is called "Puff(Clone)".
    static Node& Make(const char* text) { return Scene::Copy(*Template::Read(text, "Models/Puff.template.json")); }
    void Play(int tenths) {
        for (int i = 0; i < tenths; ++i) loop.Frame(0.1);
    }
    // The colour at a place of the world; a unit is 20 pixels.
    static Color At(float x, float y) {
        // A fresh drawing for each question, so it shows the scene as it is now. The origin is the
        // centre and y is flipped: (1, 1) is pixel (120, 80).
        Canvas canvas(200, 200);
        canvas.Begin(Black);
        DrawWorld(canvas);
        canvas.Finish();
        return canvas.Result().At(int(100 + x * 20), int(100 - y * 20));
    }

    // Declared before the camera, so the loop is there first and goes last.
    Loop loop{Loop::Time::Virtual};
    Camera& camera = Scene::Create("camera").Add<Camera>();
};

}   // namespace

TEST_F(ModelTest, ATemplateChangesACopyOfItsBase) {
    // Fields that aren't named keep the base's value, null removes a component or a child, and a
    // single number fills both axes of a size.
    const Node& puff = Make(R"({"Base": "Models/Monster", "BoxCollider": {"Size": 1}, "Animator": null, "/Bar": null,
                                "/Rig/Body/Hat": {"Scale": 2}, "/Child": {"Base": "Models/Monster"}})");
    EXPECT_EQ(puff.Name(), "Puff(Clone)");
    EXPECT_EQ(puff.Get<BoxCollider>()->Size, (Vector2{1, 1}));
    EXPECT_TRUE(puff.Get<BoxCollider>()->IsTrigger);
    EXPECT_FALSE(puff.Get<Animator>());
    EXPECT_FALSE(puff.Child("Bar"));
    // References must lead into the copy itself, and those of a nested copy into the nested one.
    EXPECT_EQ(puff.Get<Gun>()->Muzzle.Get(), puff.Child("Rig/Body/Hat"));
    EXPECT_EQ(puff.Get<Gun>()->Muzzle->LocalScale().x, 2);
    EXPECT_EQ(puff.Child("Child")->Get<Gun>()->Muzzle.Get(), puff.Child("Child/Rig/Body/Hat"));

    // The base is shared between copies, so changes made for one must not reach it.
    const Node& base = Assets::Load<Template>("Models/Monster")->Root();
    EXPECT_EQ(base.Get<BoxCollider>()->Size.x, 3);
    EXPECT_TRUE(base.Child("Bar"));
}

TEST_F(ModelTest, TemplatesAreFieldsByAddressOrInPlace) {
    // Both prefixes fit the address below, and the longer one must decide; the ending .prefab
    // doesn't matter.
    Assets::AddPrefix("Game/", "Nowhere/");
    Assets::AddPrefix("Game/Prefabs/", "Models/");
    EXPECT_EQ(Make(R"({"Gun": "Game/Prefabs/Monster.prefab"})").Get<Gun>()->Shot->Root().Name(), "Monster");

    const Node& tower =
        Make(R"({"Gun": {"Muzzle": "Tip", "Shot": {"Gun": {"Muzzle": "Tip"}, "/Tip": {}}}, "/Tip": {}})");
    // "Tip" appears in the tower and in the template inside it, and each Muzzle finds the one of
    // its own tree.
    const Node& shot = Scene::Copy(*tower.Get<Gun>()->Shot);
    EXPECT_EQ(tower.Get<Gun>()->Muzzle.Get(), tower.Child("Tip"));
    EXPECT_EQ(shot.Get<Gun>()->Muzzle.Get(), shot.Child("Tip"));

    // A template that is its own base is reported instead of being loaded without end.
    ExpectLog("Models/Loop.template.json:1: expected the address of a template");
    Assets::AddBuiltIn("Models/Loop.template.json", R"({"Base": "Models/Loop"})");
    Assets::Load<Template>("Models/Loop");
}

TEST_F(ModelTest, TracksAreRelativeToTheRestPoseAndLeaveNothingBehind) {
    Node& puff = Make(R"({"Base": "Models/Monster", "/Rig/Body": {"Position": [1, 5], "Scale": 3}})");
    const Node &body = *puff.Child("Rig/Body"), &hat = *body.Child("Hat");
    puff.Get<Animator>()->SetTrigger("Hit");
    // The first frame takes the trigger, so 0.2 seconds of "hit" have passed.
    Play(3);
    // The track adds 1 to the rest height of 5.
    EXPECT_EQ(body.LocalPosition(), (Vector3{1, 6, 0}));
    // Size 2 multiplies all axes, while Squash 2 stretches y and narrows x: 3 * 2 * 2 = 12 and 3 *
    // 2 / 2 = 3.
    EXPECT_EQ(body.LocalScale(), (Vector3{3, 12, 3}));
    // Half of the 40 degrees on top of the rest angle of 10.
    EXPECT_NEAR(hat.LocalAngles().z, 30, 1e-3);
    Play(3);
    EXPECT_EQ(body.LocalPosition(), (Vector3{1, 5, 0}));
    EXPECT_EQ(body.LocalScale(), (Vector3{3, 3, 3}));
    EXPECT_NEAR(hat.LocalAngles().z, 10, 1e-3);
}

TEST_F(ModelTest, AStateBlendsIntoTheNext) {
    Node& buoy =
        Make(R"({"/Top": {}, "Animator": {"Animation": {"Blend": 0.2, "Clips": {"up": {"Top:Y": 4}, "rest": {}},
        "States": [{"Name": "up", "Next": [{"To": "rest"}]}, {"Name": "rest"}]}}})");
    // The change needs no condition and starts at once; with a blend of 0.2 seconds, a frame of
    // 0.1 takes away half of the 4.
    for (const float y : {4.f, 2.f, 0.f}) {
        Play(1);
        EXPECT_NEAR(buoy.Child("Top")->LocalPosition().y, y, 1e-4);
    }
}

TEST_F(ModelTest, APooledMonsterComesBackAliveAndCanDieAgain) {
    Node& puff = Make(R"({"Base": "Models/Monster"})");
    Animator& animator = *puff.Get<Animator>();
    const SpriteRenderer &body = *puff.Child("Rig/Body")->Get<SpriteRenderer>(),
                         &hat = *puff.Child("Rig/Body/Hat")->Get<SpriteRenderer>();
    // The second round shows that Renew left nothing of the first death behind.
    for (int life = 0; life < 2; ++life) {
        animator.SetBool("Die", true);
        // One frame enters the state and one plays 0.1 of 0.4 seconds, so white has lost a quarter
        // on its way to black: 255 * 0.75 is about 191.
        Play(2);
        EXPECT_EQ(body.Sprite, Sprite::Find("0f0"));
        EXPECT_NEAR(hat.Tint.R, 191, 1);
        Play(4);
        EXPECT_EQ(body.Sprite, Sprite::Find("00f"));
        EXPECT_FALSE(hat.Object().Shown());
        EXPECT_EQ(puff.Get<Skeleton>()->Alpha, 0);

        puff.SetShown(false);
        // Renewing has to clear Die as well, or the "Anywhere" rule would lead straight back to
        // "dead".
        puff.ForEach<Component>([](Component& component) { component.Renew(); });
        puff.Renew();
        puff.SetShown(true);
        Play(1);
        EXPECT_EQ(animator.State(), "idle");
        EXPECT_EQ(At(1, 0), red);
        EXPECT_EQ(At(1, 1), White);
    }
}

TEST_F(ModelTest, ASkeletonPlaysAnimationsByName) {
    Skeleton& skeleton = *Make(R"({"Base": "Models/Monster"})").Get<Skeleton>();
    EXPECT_EQ(skeleton.Duration("dead"), 0.4f);
    // An unknown name is an ordinary answer here, without an error.
    EXPECT_FALSE(skeleton.Duration("alive"));
    EXPECT_FALSE(skeleton.Play("alive", false));

    int passes = 0;
    skeleton.Play("hit", true, [&] { ++passes; });
    // One second is two passes of 0.4 and 0.2 into the third, where Body:Y is at its peak of 1.
    Play(10);
    EXPECT_EQ(passes, 2);
    EXPECT_LT(Distance(*skeleton.BonePosition("Body"), {1, 1, 0}), 1e-3f);
    skeleton.Initialize();
    EXPECT_EQ(skeleton.BonePosition("Body"), (Vector3{1, 0, 0}));
    // The new callback replaces the old one and is called once, since this play doesn't repeat: 2
    // + 10 = 12.
    skeleton.Play("hit", false, [&] { passes += 10; });
    Play(10);
    EXPECT_EQ(passes, 12);
}

TEST_F(ModelTest, SkinsChangePartsAndReplaceEachOther) {
    Skeleton& skeleton =
        *Make(
             R"({"Base": "Models/Monster", "Skeleton": {"InitialSkin": "gold", "Skins": {"big": {"Body": {"Scale": 2}}}}})")
             .Get<Skeleton>();
    // "gold" comes from the base: the skins named here are added to it, not put in its place.
    EXPECT_EQ(At(1, 1), (Color{255, 255, 0, 255}));
    skeleton.SetSkin("big");
    // The body's scale of 2 moves the hat from height 1 to 2, and white shows that the gold is
    // gone.
    EXPECT_EQ(At(1, 2), White);
    skeleton.Play("hit", false);
    // A skin changes the rest pose, which the clip then multiplies: 2 * 2.
    EXPECT_EQ(skeleton.FindBone("Body")->LocalScale().x, 4);
    skeleton.Play("idle", true);
    // An unknown skin counts as none and takes the old one off.
    skeleton.SetSkin("unknown");
    EXPECT_EQ(skeleton.FindBone("Body")->LocalScale().x, 1);
}

TEST_F(ModelTest, TheSkeletonActsOnTheBodyAndNotOnTheBar) {
    Skeleton& skeleton = *Make(R"({"Base": "Models/Monster"})").Get<Skeleton>();
    Material& material = skeleton.MaterialAt();
    // The bar lies outside the rig and its sprite hangs on its left edge, so it begins at x = 1:
    // green at 1.7 and nothing at 0.8.
    const auto isBarUntouched = [] { return At(1.7f, -2) == green && At(0.8f, -2) == Black; };

    material.SetFloat("_EmissionPower", 1);   // as a hit flash leaves it
    // Blue would show through the body if this value made it transparent.
    camera.Background = blue;
    EXPECT_EQ(At(1, 0), red);
    camera.Background = Black;
    material.SetFloat("_IsFlash", 1);
    EXPECT_GT(At(1, 0).G, 150);
    EXPECT_TRUE(isBarUntouched());
    material.SetFloat("_IsFlash", 0);

    material.SetFloat("_DissolveEffect", 1);
    // The dissolve needs both values: switched on with nothing clipped, the body stays whole.
    EXPECT_EQ(At(1, 0), red);
    material.SetFloat("_Clip", 1);
    EXPECT_EQ(At(1, 0), Black);
    material.SetFloat("_DissolveEffect", 0);

    // Mirroring moves the body from x = 1 to -1 but leaves the bar where it was.
    skeleton.SetScaleX(-1);
    skeleton.Alpha = 0.5f;
    EXPECT_NEAR(At(-1, 0).R, 128, 1);
    skeleton.SetEnabled(false);
    EXPECT_EQ(At(-1, 0), Black);
    EXPECT_TRUE(isBarUntouched());
}

TEST_F(ModelTest, SpritesScrollAndRepeat) {
    SpriteRenderer& sprite = *Make(R"({"Scale": 2, "SpriteRenderer": "half"})").Get<SpriteRenderer>();
    const auto row = [] { return std::array{At(-1.25f, 0), At(-0.75f, 0), At(-0.25f, 0), At(0.25f, 0), At(0.75f, 0)}; };
    // Whole turns drop out, so 7.25 acts as 0.25: the place -0.25 reads 0.375 + 0.25 = 0.625 of
    // the picture, which is blue. The vertical shift can't be seen in a picture without rows.
    sprite.MaterialAt().SetTextureOffset("_MainTex", {7.25f, 0.4f});
    EXPECT_EQ(row(), (std::array{Black, red, blue, blue, red}));
    sprite.MaterialAt().SetTextureOffset("_MainTex", {});
    sprite.IsTiled = true;
    // At scale 2 this covers x from -2 to 2 with two copies, and the seam at 0 turns blue into
    // red.
    sprite.SetSize({2, 1});
    EXPECT_EQ(row(), (std::array{red, blue, blue, red, red}));
}

TEST_F(ModelTest, AnotherCameraDrawsItsOwnObjects) {
    Make(
        R"({"/Eye": {"Position": [3, 0, -10], "Camera": {"IsMain": false, "Depth": -1, "Sees": "Sea", "Background": "#00f"}},
             "/Sea": {"SpriteRenderer": {"Sprite": "f00", "DrawnSize": 2}},
             "/Flag": {"Position": [-3, 0], "SpriteRenderer": {"Sprite": "0f0", "SortingOrder": -5}}})");
    // The camera with the lower depth draws first, and an opaque background here would cover it.
    camera.Background = Transparent;
    // The eye stands at x = 3, so the sea at the origin appears at -3. The flag still lies above
    // it, because its sorting order counts within its own camera alone.
    EXPECT_EQ(At(-3, 0), green);
    EXPECT_EQ(At(-3, 0.8f), red);
    // The main camera leaves out what the other one sees, so the origin shows the eye's blue
    // background.
    EXPECT_EQ(At(0, 0), blue);
}

TEST_F(ModelTest, FeedbacksPlayInTimeAndPutEverythingBack) {
    Node& boss = Make(R"({"/Body": {"SpriteRenderer": "f00"}, "/Smoke": {"Shown": false}, "FeedbackPlayer": [
        {"Kind": "Shake", "Duration": 0.5}, {"Kind": "Scale", "Target": "Body", "Strength": 1, "Duration": 0.2},
        {"Kind": "Flash", "Tint": "#00f", "Strength": 1}, {"Kind": "Particles", "Target": "Smoke", "Delay": 0.25}]})");
    FeedbackPlayer& player = *boss.Get<FeedbackPlayer>();
    player.Play();
    // The flash shows at once, before any frame has passed.
    EXPECT_EQ(At(0, 0), blue);
    Play(1);
    EXPECT_NE(camera.Object().Position(), (Vector3{0, 0, -10}));
    // Half of 0.2 seconds is the peak: the rest scale of 1 plus the strength of 1.
    EXPECT_FLOAT_EQ(boss.Child("Body")->LocalScale().x, 2);
    EXPECT_FALSE(boss.Child("Smoke")->Shown());

    player.Feedbacks[1].Active = false;
    // Playing again in the middle must first put the scale back, or the 2 would stay now that this
    // feedback is off.
    player.Play();
    Play(1);
    EXPECT_FLOAT_EQ(boss.Child("Body")->LocalScale().x, 1);
    // 0.6 seconds in all, past the shake's 0.5. The camera returns, but the smoke stays shown.
    Play(5);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_TRUE(boss.Child("Smoke")->Shown());
    EXPECT_EQ(camera.Object().Position(), (Vector3{0, 0, -10}));
    EXPECT_EQ(At(0, 0), red);
}
