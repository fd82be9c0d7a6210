#include "engine/ai/BehaviorTree.h"

#include "engine/ai/PathFinder.h"
#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Scene.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Appends its text to the name of the tree's object.
class Say : public ActionTask {
public:
    std::string Text = "?";
    SharedFloat Priority;

    void OnAwake() override { _object = &Object(); }
    void OnStart() override { _object->SetName(_object->Name() + Text); }
    float GetPriority() const override { return ValueOf(Priority); }

private:
    Node* _object = nullptr;
};
AUTHORED(Say, Text, Priority)

class Never : public ConditionTask {
public:
    bool Check() override { return false; }
};

class Quit : public ActionTask {
public:
    void OnStart() override { Tree().SetTree(nullptr); }
};

class BehaviorTreeTest : public testing::Test {
protected:
    BehaviorTreeTest() { BehaviorTasks::Add<Say, Never, Quit>(); }

    void Use(const std::string& root) {
        tree.SetTree(TreeData::Read(R"({"Variables": {"Value": 0}, "Root": )" + root + "}", "tree"));
    }
    // What it says in each frame of 0.1 s, followed by a full stop.
    std::string Play(int frames) {
        std::string said;
        for (int i = 0; i < frames; ++i) {
            tree.Object().SetName("");
            loop.Frame(0.1);
            said += tree.Object().Name() + ".";
        }
        return said;
    }

    Loop loop{Loop::Time::Virtual};
    BehaviorTree& tree = Scene::Create("").Add<BehaviorTree>();
};

}   // namespace

TEST_F(BehaviorTreeTest, BuiltInNodes) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Sequence": ["Say", {"Is": "Say", "Text": "b"}, "Never", "Say"]})", "?b...."},
        {R"({"Selector": ["Never", {"Is": "Say", "Text": "a"}, "Say"]})", "a...."},
        {R"({"Repeat": "Say"})", "?.?.?.?."},
        {R"({"Repeat": "Say", "Times": 2})", "?.?..."},
        {R"({"Sequence": ["Say", {"Wait": 0.2}, "Say"]})", "?..?.."},
        {R"({"Sequence": [{"Not": "Never"}, {"Succeed": "Never"}, {"Chance": 1}, "Say", {"Chance": "Value"}, "Say"]})",
         "?...."},
        {R"({"Repeat": {"Sequence": ["Say", "Quit", "Say"]}})", "?...."}};
    for (const auto& [root, said] : cases) {
        Use(root);
        EXPECT_EQ(Play(4), said) << root;
    }
}

TEST_F(BehaviorTreeTest, PrioritiesAreAskedAtEachStart) {
    Use(R"({"Repeat": {"PrioritySelector": [{"Is": "Say", "Text": "a", "Priority": 1},
                                            {"Is": "Say", "Text": "b", "Priority": "Value"}]}})");
    EXPECT_EQ(Play(1), "a.");
    EXPECT_TRUE(tree.SetVariable("Value", 2));
    EXPECT_EQ(Play(1), "b.");
    EXPECT_FALSE(tree.SetVariable("Other", 2));
    EXPECT_FALSE(tree.Variable("Other"));
}

TEST_F(BehaviorTreeTest, EnablingStartsAtTheRootAndKeepsTheVariables) {
    Use(R"({"Sequence": [{"Is": "Say", "Text": "a"}, {"Wait": "Value"}, "Say"]})");
    tree.SetVariable("Value", 0.2);
    EXPECT_EQ(Play(2), "a..");
    tree.Disable();
    EXPECT_EQ(Play(2), "..");
    tree.Enable();
    EXPECT_EQ(Play(4), "a..?..");
    tree.Enable();
    EXPECT_EQ(Play(1), "a.");
}

TEST_F(BehaviorTreeTest, AnEventWithoutAListenerIsDropped) {
    Use(R"({"Repeat": {"Sequence": [{"Event": "Emoji"}, "Say", {"Wait": 0.2}]}})");
    tree.SendEvent("Other");
    EXPECT_EQ(Play(1), ".");
    tree.SendEvent("Emoji");
    EXPECT_EQ(Play(1), "?.");
    tree.SendEvent("Emoji");
    EXPECT_EQ(Play(5), ".....");
}

TEST_F(BehaviorTreeTest, EachCopyOfATemplateRunsItsOwnInstance) {
    AddWorldContent();
    Assets::AddBuiltIn("Trees/Talk.tree.json",
                       R"({"Variables": {"On": 1}, "Root": {"Sequence": [{"Chance": "On"}, "Say"]}})");
    const TemplatePtr talker = Template::Read(R"({"BehaviorTree": "Trees/Talk"})", "A");
    Node &first = Scene::Copy(*talker), &second = Scene::Copy(*talker);
    first.Get<BehaviorTree>()->SetVariable("On", 0);
    Play(1);
    EXPECT_EQ(first.Name(), "A(Clone)");
    EXPECT_EQ(second.Name(), "A(Clone)?");
}

TEST_F(BehaviorTreeTest, MistakesAreReportedWithTheirLine) {
    ExpectLog("tree:2: expected a known node or task");
    ExpectLog("tree:1: expected a number or the name of a variable");
    Use("{\"Sequence\": [{\"Wait\": \"Valeu\"},\n \"Sya\"]}");
    EXPECT_FALSE(tree.IsRunning());
    ExpectLog("tree:1: expected a whole number");   // that fits
    Use(R"({"Repeat": "Say", "Times": 2147483648})");
}

TEST_F(BehaviorTreeTest, ThePathFinderAnswersTheLatestRequestInALaterFrame) {
    PathFinder& finder = tree.Object().Add<PathFinder>();
    std::vector<FoundPath> answers;
    for (const float x : {1.f, 2.f})
        finder.Path({}, {x, 0, 0}, [&](const FoundPath& path) { answers.push_back(path); });
    EXPECT_TRUE(answers.empty());
    Play(2);
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].Points, (std::vector<Vector3>{{}, {2, 0, 0}}));
}
