#include "engine/ui/UiFixture.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/control/ProgressBar.h"

using namespace engine;

namespace {

class Transitions : public UiFixture {};

constexpr std::string_view package = R"(<package><window name="Main">
    <component name="panel" center="both" size="400 400"/>
    <transition name="open">
        <tween of="panel" for="0.2" alpha="0 to 1" ease="Linear"/>
        <tween of="panel" at="0.2" for="0.1" dy="100 to 0"/>
        <set of="panel" at="0.25" grey="yes"/>
    </transition></window></package>)";

TEST_F(Transitions, ShowsEachStepAndEndsExactly) {
    UiComponent& main = Show(package);
    auto& panel = main.Get<UiComponent>("panel");
    Transition& open = main.GetTransition("open");
    EXPECT_FLOAT_EQ(open.Duration(), 0.3f);
    open.Play(Note("over"));
    EXPECT_EQ(panel.Alpha(), 0);
    EXPECT_EQ(panel.Shift().y, 100);   // what begins later already stands at its first value
    Frames(7);
    EXPECT_NEAR(panel.Alpha(), 0.5f, 0.05f);
    EXPECT_FALSE(panel.IsGreyed());
    Frames(20);
    EXPECT_EQ(panel.Alpha(), 1);
    EXPECT_EQ(panel.Shift().y, 0);
    EXPECT_TRUE(panel.IsGreyed());
    EXPECT_EQ(notes, "over ");
    EXPECT_FALSE(open.IsPlaying());
}

TEST_F(Transitions, CompleteOnlyWhatRanToItsEnd) {
    UiComponent& main = Show(package);
    Transition& open = main.GetTransition("open");
    open.Play(Note("dropped"));
    open.Play(Note("second"));
    open.Stop(true, true);
    EXPECT_EQ(notes, "second ");
    EXPECT_EQ(main.Get<UiComponent>("panel").Alpha(), 1);

    open.Play(Note("never"));
    const UiPtr<> removed = UiRoot::Get().Remove(main);
    Frames(60);
    EXPECT_EQ(notes, "second ");
}

TEST_F(Transitions, AMissingOneIsOverInTheNextFrame) {
    UiComponent& main = Show(package);
    Transition& missing = main.GetTransition("opne");
    EXPECT_EQ(missing.Duration(), 0);
    missing.Play(Note("over"));
    EXPECT_EQ(notes, "");
    Frames(2);
    EXPECT_EQ(notes, "over ");
}

TEST_F(Transitions, BarsKeepWhatTheyCannotShow) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <progress name="bar" size="208 26" value="25"><graph name="bar" left="4" top="4" size="200 18"/></progress>
        </window></package>)");
    auto& bar = main.Get<ProgressBar>("bar");
    const UiObject& filling = *bar.Child("bar");
    EXPECT_EQ(filling.Width(), 50);
    bar.SetValue(250);
    EXPECT_EQ(bar.Value(), 250);
    EXPECT_EQ(filling.Width(), 200);
    bar.TweenValue(50, 0.1f, Note("full"));
    Frames(10);
    EXPECT_EQ(filling.Width(), 100);
    EXPECT_EQ(notes, "full ");
}

TEST_F(Transitions, MoveWhatALoaderShows) {
    UiComponent& main = Show(R"(<package>
        <component name="Sparkle" size="50 50"><graph name="dot" size="10 10"/>
            <transition name="turn" auto="yes" times="forever"><tween of="dot" rotation="0 to 360" for="1"/></transition>
        </component>
        <window name="Main"><loader name="written" picture="Sparkle"/><loader name="later"/></window></package>)");
    main.Child("later")->SetIcon("ui://Test/Sparkle");
    Frames(10);
    for (const char* name : {"written", "later"})
        EXPECT_GT(main.Get<Loader>(name).Content()->Child("dot")->Rotation(), 0) << name;
    main.Dispose();
    Frames(2);
}

}   // namespace
