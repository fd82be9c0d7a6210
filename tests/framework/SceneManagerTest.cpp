/*
 * Plays whole scene switches and compares the order of their steps, from leaving the old scene to
 * completing the new one. LoadScene only asks for a switch; the frames run by PlaySwitch carry it
 * out. Scenes and event listeners write into the same notes, so a step of the scene and the event
 * that belongs to it can be compared in order.
 */
#include "framework/scene/SceneManager.h"

#include "engine/assets/Assets.h"
#include "engine/diagnostics/Counts.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"
#include "framework/event/EventConfig.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Task;

namespace {

// Each letter makes a type of its own, as LoadScene and GetCurScene choose a scene by type.
template <char Letter>
class TestScene : public BaseScene {
public:
    void ConfigScene() override {
        _name = Letter;
        _path = std::string("Scenes/") + Letter;
    }
    Task<> ShowTypeLoading(std::string pre) override {
        // The name of the scene left behind comes first. At the start there is none, which gives
        // ">C".
        Note(pre + ">" + Letter);
        co_await engine::NextFrame();
    }
    void OnEnter() override { Say("enter"); }
    Task<> OnLoading() override {
        // Loading takes several frames, so a manager that did not wait for it would uncover the
        // scene too early and change the order of the notes.
        co_await engine::Frames(3);
        Say(MainCamera() ? "load" : "no camera");
    }
    void CloseTypeLoading() override { Say("uncover"); }
    // Shows the first argument of LoadScene, or 0 if there was none: {7} ends in "complete7".
    void OnLoadComplete() override { Say("complete" + std::to_string(engine::Arg<int>(_args, 0, 0))); }
    void OnExit() override { Say("exit"); }

private:
    // The inner parentheses matter: Letter + "." would add a number to a pointer instead of
    // joining text.
    static void Say(const std::string& what) { Note(Letter + ("." + what)); }
};
using City = TestScene<'C'>;
using Battle = TestScene<'B'>;

class SceneManagerTest : public testing::Test, public FrameworkRun {
protected:
    SceneManagerTest() {
        // Scene files that exist in memory only. The camera carries the scene's name, so looking
        // for "camera C" tells whether that scene is still loaded.
        for (const char* name : {"C", "B", "Loading"})
            engine::Assets::AddBuiltIn(std::string("Scenes/") + name + ".scene.json",
                                       std::string(R"({"Name": ")") + name + R"(", "Objects": [{"Name": "camera )" +
                                           name + R"(", "Components": [{"Is": "Camera"}]}]})");
        const auto listen = [&](engine::EventName event, const char* word) {
            _life.Keep(ZaveDedi::StrEventMgr().Add(
                event, [word](const engine::Args& args) { Note(word + engine::Arg<BaseScene*>(args, 0)->Name()); }));
        };
        listen(ZKLiteEventConfig::Scene::EnterScene, "entered");
        listen(ZKLiteEventConfig::Scene::ExitScene, "left");
    }

    void PlaySwitch() {
        // One frame always runs before the question, so that a switch just asked for can begin.
        // The bound of 100 lets a stuck switch fail instead of running forever.
        Frames(1);
        for (int i = 0; i < 100 && scenes.IsSwitchScene(); ++i) Frames(1);
    }

    // FrameworkRun is a base class and hence set up before this member asks for the manager.
    SceneManager& scenes = ZaveDedi::SceneMgr();

private:
    engine::Life _life;
};

}   // namespace

TEST_F(SceneManagerTest, LeavesTheOldSceneAndEntersTheNewOne) {
    scenes.LoadScene<City>({7});
    PlaySwitch();
    EXPECT_EQ(TakeNotes(), ">C C.enter enteredC C.load C.uncover C.complete7");
    scenes.LoadScene<Battle>();
    // Already null before any frame has run; callers must expect that between LoadScene and the
    // arrival.
    EXPECT_EQ(scenes.CurScene(), nullptr);
    PlaySwitch();
    EXPECT_EQ(TakeNotes(), "C.exit leftC C>B B.enter enteredB B.load B.uncover B.complete0");
    EXPECT_TRUE(scenes.GetCurScene<Battle>());
    EXPECT_FALSE(scenes.GetCurScene<City>());
    EXPECT_FALSE(engine::Scene::Find("camera C"));

    // The same scene again, and another one that was asked for meanwhile.
    scenes.LoadScene<Battle>();
    // Asked for before the first switch has run. It does not replace that one but follows it,
    // hence PlaySwitch twice.
    scenes.LoadScene<City>();
    PlaySwitch();
    PlaySwitch();
    EXPECT_EQ(TakeNotes(),
              "B.exit leftB B>B B.enter enteredB B.load B.uncover B.complete0 "
              "B.exit leftB B>C C.enter enteredC C.load C.uncover C.complete0");
}
