/*
 * Checks objects and their components: the order of hooks, destruction, searching, places,
 * copying, calls by name and templates read from data. Most tests put Chatty components on nodes,
 * play frames on a virtual loop and compare the text that the hooks have written. That text is one
 * global string, which the fixture clears for each test and Take empties between checks. Runner
 * lets a test do something in the middle of a frame step.
 */
#include "engine/core/Callback.h"
#include "engine/scene/Scene.h"

#include "engine/core/task/Loop.h"
#include "engine/scene/ComponentKinds.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace engine;

namespace {

std::string notes;

// Notes each hook with its label.
class Chatty : public Component {
public:
    // Hooks that run inside Add still see this mark, because a test can set the label only after
    // Add has returned.
    std::string Label = "?";
    Ref<Node> Target;
    std::vector<Ref<Chatty>> Friends;
    // Left out of the AUTHORED list below, so a copy starts with 0 whatever the original holds.
    int NotListed = 0;

    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnFirst() override { Note("first"); }
    void OnFrame() override { Note("frame"); }
    void OnLate() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }

    int Add(int a, int b) { return Sum = a + b; }
    int Sum = 0;

private:
    void Note(const char* hook) { notes += Label + " " + hook + "; "; }
};
// The fields named here are the ones that copies take over and that template data can set by name.
AUTHORED(Chatty, Label, Target, Friends)

class Early : public Component {
public:
    // Lower numbers step first: this one goes before components that were added earlier.
    static constexpr int Order = -100;
    void OnFrame() override { notes += "early; "; }
};

// Runs whatever a test puts into Run, which must be set before the next frame, as OnFrame calls it
// unchecked.
class Runner : public Component {
public:
    engine::Callback<void()> Run;
    void OnFrame() override { Run(); }
};

class SceneTest : public testing::Test {
protected:
    // The loop of the last test may have written more hooks while it ended, so the text is cleared
    // at the start and not at the end.
    SceneTest() { notes.clear(); }

    std::string Take() { return std::exchange(notes, {}); }
    // Drops everything noted so far, not just the hooks of the new component, so call it before
    // the part that is to be checked.
    Chatty& Talk(Node& node, std::string label) {
        Chatty& chatty = node.Add<Chatty>();
        chatty.Label = std::move(label);
        notes.clear();
        return chatty;
    }

    Loop loop{Loop::Time::Virtual};
};

void ExpectAt(Vector3 place, float x, float y, float z = 0) {
    EXPECT_NEAR(place.x, x, 1e-4f);
    EXPECT_NEAR(place.y, y, 1e-4f);
    EXPECT_NEAR(place.z, z, 1e-4f);
}

}   // namespace

TEST_F(SceneTest, HooksComeInTheirOrderAndOnlyToThoseShown) {
    Node& parent = Scene::Create("parent");
    Node& object = Scene::Create("object", &parent);
    object.Add<Chatty>().Label = "a";
    EXPECT_EQ(Take(), "? created; ? enabled; ");
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "a first; a frame; a late; ");

    // Hiding a parent disables the components below it but leaves the child's own flag alone,
    // hence Shown and ShownInTree differ.
    parent.SetShown(false);
    EXPECT_EQ(Take(), "a disabled; ");
    EXPECT_TRUE(object.Shown());
    EXPECT_FALSE(object.ShownInTree());
    // Under a hidden parent a component is created at once, while enabled waits until the parent
    // is shown and first until the next frame.
    object.Add<Chatty>().Label = "b";
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "? created; ");
    parent.SetShown(true);
    EXPECT_EQ(Take(), "a enabled; b enabled; ");
    // Get gives the component that was added first, so this switches off a and leaves b running.
    object.Get<Chatty>()->SetEnabled(false);
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "a disabled; b first; b frame; b late; ");
}

TEST_F(SceneTest, StepsFollowTheOrderNumberThenTheAge) {
    Node& object = Scene::Create("object");
    Talk(object, "a");
    object.Add<Early>();
    Talk(object, "b");
    Runner& runner = object.Add<Runner>();
    runner.Run = [&] {
        notes += "adds; ";
        object.Add<Early>();   // has its first step in the next frame
        object.SetShown(false);
    };
    Talk(object, "c");
    loop.Frame(0.02);
    // Early goes first though it was added after a. Runner then hides the object in the middle of
    // the step: c has not had its turn and gets neither first nor frame, and no late follows for
    // anyone. The second Early leaves no note, as it was added during the step.
    EXPECT_EQ(Take(), "early; a first; a frame; b first; b frame; adds; a disabled; b disabled; c disabled; ");
}

TEST_F(SceneTest, AnErrorEndsOnlyItsHook) {
    ExpectLog("no powder");
    Node& object = Scene::Create("object");
    // Added before the talking component, so the error comes first and would silence a if it ended
    // the whole step.
    object.Add<Runner>().Run = [] { throw std::runtime_error("no powder"); };
    Talk(object, "a");
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "a first; a frame; a late; ");
}

TEST_F(SceneTest, DestroyedObjectsStayWholeUntilTheEndOfTheFrame) {
    Node& parent = Scene::Create("parent");
    Node& child = Scene::Create("child", &parent);
    Talk(parent, "a");
    const Ref<Chatty> b = Talk(child, "b");
    const Ref<Node> object = parent;
    bool isTaskOver = false;
    // The flag is set by the deleter when the coroutine's frame is destroyed. The delay of 1000 ms
    // is far longer than the one frame of 20 ms played here, so the flag can only come from
    // destruction.
    const auto wait = [](bool& isOver) -> Task<> {
        const std::unique_ptr<bool, void (*)(bool*)> atEnd(&isOver, [](bool* over) { *over = true; });
        co_await Delay(1000);
    };
    // Ties the task to the component b, so it has to end when b goes.
    Spawn(*b, wait(isTaskOver));

    Scene::Destroy(&parent);
    // Asking twice must not run the hooks twice.
    Scene::Destroy(&parent);
    EXPECT_EQ(Take(), "");
    EXPECT_TRUE(object && b && !isTaskOver);
    // Searches pass over an object as soon as its destruction is asked for, though references to
    // it still hold.
    EXPECT_EQ(Scene::Find("child"), nullptr);
    loop.Frame(0.02);
    // The objects play the whole frame first. Then all are disabled before the first one is
    // destroyed, parent before child.
    EXPECT_EQ(Take(),
              "a first; a frame; b first; b frame; a late; b late; a disabled; b disabled; a destroyed; b destroyed; ");
    EXPECT_TRUE(!object && !b && isTaskOver);
    EXPECT_EQ(Scene::ObjectCount(), 0);
    EXPECT_EQ(Scene::ComponentCount(), 0);
}

TEST_F(SceneTest, AnObjectMayDestroyItselfInItsOwnStep) {
    Node& object = Scene::Create("object");
    // A reference that empties itself, because the component is gone before its own step is over.
    const Ref<Runner> runner = object.Add<Runner>();
    runner->Run = [&] {
        // The lambda reads its captures after this call, so what Run holds must last until the
        // step has returned.
        Scene::DestroyNow(&object);
        EXPECT_FALSE(runner);
        notes += "still here";
    };
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "still here");
}

TEST_F(SceneTest, AnObjectMayGoBeforeItsOwnDestructionIsDue) {
    Scene::DestroyNow(&Scene::Create("first"));
    Node& parent = Scene::Create("parent");
    Node& child = Scene::Create("child", &parent);
    Scene::Destroy(&Talk(child, "a"));
    Scene::Destroy(&child);
    // Takes the child and its component along while both still wait for their own destruction. The
    // end of the frame must then pass over them, so each hook is noted once.
    Scene::DestroyNow(&parent);
    EXPECT_EQ(Take(), "a disabled; a destroyed; ");
    loop.Frame(0.02);
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(Scene::ObjectCount(), 0);
}

TEST_F(SceneTest, FindsShownObjectsByNamePathAndTag) {
    Node& a = Scene::Create("A");
    Node& b = Scene::Create("B", &a);
    Node& c = Scene::Create("C", &b);
    Node& otherC = Scene::Create("C");
    c.SetTag("Monster");
    otherC.SetTag("Monster");
    EXPECT_EQ(Scene::Find("C"), &c);
    EXPECT_EQ(Scene::FindPath("A/B/C"), &c);
    // A path starts at an object without a parent, and B has one.
    EXPECT_EQ(Scene::FindPath("B/C"), nullptr);
    EXPECT_EQ(Scene::Find("c"), nullptr);
    EXPECT_EQ(Scene::FindTag("Monster"), (std::vector<Node*>{&c, &otherC}));
    // C is hidden along with B, so the search by name now gives the other C. Child still reaches
    // hidden objects, while FindBelow does not.
    b.SetShown(false);
    EXPECT_EQ(Scene::Find("C"), &otherC);
    EXPECT_EQ(Scene::FindPath("A/B/C"), nullptr);
    EXPECT_EQ(a.Child("B/C"), &c);
    EXPECT_EQ(a.FindBelow("C"), nullptr);
    // Nothing is created here: the shown C from outside is found and moved below A, as its second
    // child after B.
    EXPECT_EQ(&Scene::FindOrCreate("C", &a), &otherC);
    EXPECT_EQ(a.ChildAt(1), &otherC);
}

TEST_F(SceneTest, PlacesFollowTheirParents) {
    Node& ship = Scene::Create("ship");
    Node& cannon = Scene::Create("cannon", &ship);
    ship.SetPosition({10, 5, 0});
    ship.SetLocalScale(2);
    ship.SetAngles({0, 0, 90});
    cannon.SetLocalPosition({1, 0, 0});
    // The local place (1, 0) is doubled to (2, 0), turned by 90 degrees to (0, 2) and moved by
    // (10, 5), which gives (10, 7).
    ExpectAt(cannon.Position(), 10, 7);
    ExpectAt(cannon.Right(), 0, 1);
    ExpectAt(ship.ToLocal({10, 7, 0}), 1, 0);
    ship.SetLocalPosition({0, 0, 0});
    ExpectAt(cannon.Position(), 0, 2);

    // Without a second argument the place in the world stays, so the ship's angle and scale move
    // into the cannon's local values.
    cannon.SetParent(nullptr);
    ExpectAt(cannon.Position(), 0, 2);
    ExpectAt(cannon.Angles(), 0, 0, 90);
    ExpectAt(cannon.LocalScale(), 2, 2, 2);
    // With false the local values stay instead: (0, 2) is doubled to (0, 4) and turned by 90
    // degrees to (-4, 0).
    cannon.SetParent(&ship, false);
    ExpectAt(cannon.Position(), -4, 0);

    ship.SetLocalScale({-1, 1, 1});   // mirrored
    ship.SetAngles({});
    cannon.ResetLocal();
    cannon.SetLocalAngles({0, 0, 30});
    // The mirror turns the sense of rotation round: 30 degrees inside are -30 outside, written as
    // 330.
    ExpectAt(cannon.Angles(), 0, 0, 330);
    cannon.SetAngles({0, 0, 10});
    ExpectAt(cannon.LocalAngles(), 0, 0, 350);
    cannon.LookAt({0, 0, -3});
    ExpectAt(cannon.Forward(), 0, 0, -1);
}

TEST_F(SceneTest, ParkedObjectsComeBackExactly) {
    Node& park = Scene::Create("park");
    // So far out, floats are 1/128 apart. Plain float arithmetic would bring 0.1 back as
    // 0.1015625, and the test asks for the exact value.
    park.SetPosition({100000, 100000, 0});
    Node& object = Scene::Create("object");
    object.SetPosition({0.1f, 0.2f, 0});
    object.SetParent(&park);
    object.SetParent(nullptr);
    EXPECT_EQ(object.Position().x, 0.1f);
    EXPECT_EQ(object.Position().y, 0.2f);
}

TEST_F(SceneTest, CopiesAreDeepAndPointIntoThemselves) {
    Node& original = Scene::Create("crew");
    original.SetLocalPosition({3, 0, 0});
    Node& mate = Scene::Create("mate", &original);
    Node& outsider = Scene::Create("outsider");
    mate.SetShown(false);
    Chatty& a = Talk(original, "a");
    Chatty& b = Talk(mate, "b");
    a.Target = mate;
    a.Friends = {b, a};
    a.NotListed = 7;
    b.Target = outsider;

    // The copy goes below its own original, yet it must not contain itself; its one child is the
    // mate.
    Node& copy = Scene::Copy(original, &original);
    // The labels are already there in the created hook, so fields are filled before it runs. The
    // copied mate is hidden and therefore not enabled.
    EXPECT_EQ(Take(), "a created; b created; a enabled; ");
    EXPECT_EQ(copy.Name(), "crew(Clone)");
    EXPECT_EQ(copy.LocalPosition().x, 3);
    EXPECT_EQ(copy.ChildCount(), 1);
    Node& copiedMate = *copy.Child("mate");
    EXPECT_FALSE(copiedMate.Shown());
    const Chatty& copied = *copy.Get<Chatty>();
    // References to something inside the copied tree lead to its copy, and those to something
    // outside keep their target.
    EXPECT_EQ(copied.Target.Get(), &copiedMate);
    EXPECT_EQ(copied.Friends[0].Get(), copiedMate.Get<Chatty>());
    EXPECT_EQ(copied.Friends[1].Get(), &copied);
    EXPECT_EQ(copied.NotListed, 0);
    EXPECT_EQ(copiedMate.Get<Chatty>()->Target.Get(), &outsider);
}

TEST_F(SceneTest, OperationsAreCalledByName) {
    ComponentKinds::AddOperation("Add", &Chatty::Add);
    Node& object = Scene::Create("object");
    object.Add<Early>();
    Chatty& chatty = Talk(object, "a");
    object.Send("Add", {2, 3});
    // A name that was not registered has no effect: Sum stays 2 + 3 = 5.
    object.Send("Subtract");
    EXPECT_EQ(chatty.Sum, 5);
}

TEST_F(SceneTest, TemplatesAreReadFromDataAndTheirFaultsNamed) {
    ExpectLog("crew.json:5: expected a text");
    ExpectLog("crew.json:6: expected a known component");
    ExpectLog("crew.json:8: expected a known key instead of Colour");
    ExpectLog("crew.json:9: expected an object of this data that fits");
    ExpectLog("broken.json:2: ");
    // Makes the name known to the reader; the misspelt one further down stays unknown.
    ComponentKinds::Add<Chatty>();
    const TemplatePtr crew = Template::Read(R"({
        "Name": "crew", "Position": [1, 2], "Scale": 0.5, "Layer": "Hero",
        "Components": [
            {"Is": "Chatty", "Target": "mate", "Enabled": false,
                "Label": 7},
            {"Is": "Chaty"}],
        "Children": [
            {"Name": "mate", "Shown": false, "Colour": "red", "Components": [
                {"Is": "Chatty", "Target": "nobody", "Label": "m"}]}]
    })",
                                            "crew.json");
    // Broken syntax gives no template at all, whereas the faults above cost only the part they are
    // in.
    EXPECT_EQ(Template::Read("{\n]", "broken.json"), nullptr);
    ASSERT_TRUE(crew);
    EXPECT_EQ(crew->Root().LocalScale().x, 0.5f);
    EXPECT_EQ(crew->Root().Child("mate")->Get<Chatty>()->Label, "m");
    // A template is not part of the scene: its objects are not counted and their hooks stay
    // silent.
    EXPECT_EQ(Scene::ObjectCount(), 0);
    EXPECT_EQ(Take(), "");

    const Node& copy = Scene::Copy(*crew);
    // The label 7 was refused, so the first one keeps its default. Neither is enabled: one is
    // switched off in the data, the other sits on a hidden child.
    EXPECT_EQ(Take(), "? created; m created; ");
    EXPECT_EQ(copy.Layer(), Scene::LayerIndex("Hero"));
    EXPECT_EQ(copy.Get<Chatty>()->Target.Get(), copy.Child("mate"));
}
