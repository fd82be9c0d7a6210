#include "engine/app/Screen.h"
#include "engine/draw/pixel/Pixels.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "engine/ui/control/UiImage.h"

using namespace engine;

namespace {

class Touch : public UiFixture {};

TEST_F(Touch, GoesDownToCapturingHandlersAndUpFromTheTarget) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <component name="panel" left="100" top="100" size="400 400">
            <button name="ok" left="100" top="100" size="200 100"/>
        </component></window></package>)");
    auto& panel = main.Get<UiComponent>("panel");
    auto& ok = main.Get<Button>("panel/ok");
    for (const auto& [name, event] :
         {std::pair("begin", UiEvents::TouchBegin), {"end", UiEvents::TouchEnd}, {"click", UiEvents::Click}}) {
        main.OnCapture(event, Note(std::string("main-") + name));
        ok.On(event, Note(std::string("ok-") + name));
        panel.On(event, Note(std::string("panel-") + name));
    }
    Tap(ok);
    EXPECT_EQ(notes, "main-begin ok-begin panel-begin main-end ok-end panel-end main-click ok-click panel-click ");

    notes.clear();
    ok.SetClick([this](UiEvent& event) {
        notes += "only ";
        event.Stop();
    });
    panel.Clear(UiEvents::TouchBegin), panel.Clear(UiEvents::TouchEnd);
    ok.Clear(UiEvents::TouchBegin), ok.Clear(UiEvents::TouchEnd);
    ok.FireClick();
    EXPECT_EQ(notes, "main-click only ");
}

TEST_F(Touch, ShrinksAPressedButtonButNotABackdrop) {
    UiComponent& main = Show(R"(<package>
        <pictures><panel name="red" size="9 9"><box fill="#ff0000"/></panel></pictures>
        <window name="Main">
            <button name="shade" fill="yes"><image picture="red" fill="yes"/></button>
            <button name="ok" left="0" top="0" size="400 400"><image picture="red" fill="yes"/></button>
        </window></package>)");
    const auto cornerRed = [] { return int(Screen::Picture().At(4, 4).R); };
    main.Get("ok").SetVisible(false);
    Press({500, 900});
    EXPECT_GT(cornerRed(), 200);
    Release({500, 900});
    main.Get("ok").SetVisible(true);
    main.Get("shade").SetVisible(false);
    Press({200, 200});
    EXPECT_EQ(cornerRed(), 0);
    Release({200, 200});
}

TEST_F(Touch, ClicksOnlyWherePressAndReleaseHitTheSameShownObject) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <button name="a" left="0" top="0" size="200 200"/>
        <button name="b" left="300" top="0" size="200 200"/>
        <image name="glow" picture="✨" left="0" top="0" size="200 200"/></window></package>)");
    auto &a = main.Get<Button>("a"), &b = main.Get<Button>("b");
    a.SetClick(Note("a"));
    b.SetClick(Note("b"));
    Drag({100, 100}, {400, 100});
    EXPECT_EQ(notes, "");
    Tap(a);   // through the picture that lies over it
    a.SetGreyed(true);
    Tap(a);
    a.SetEnabled(false);
    Tap(a);
    EXPECT_EQ(notes, "a a ");

    b.On(UiEvents::TouchBegin, [&] { b.SetVisible(false); });
    Tap(b);
    EXPECT_EQ(notes, "a a ");
}

TEST_F(Touch, ADoubleClickReachesOnlyTheWindowThatItBeganOn) {
    UiComponent& below = Show(R"(<package><window name="Main"><button name="ok" fill="yes"/></window></package>)");
    UiComponent& above = UiRoot::Get().Add(UiPackage::Make("Test/Main"));
    below.Get<Button>("ok").SetClick(Note("below"));
    above.Get<Button>("ok").SetClick([&] {
        notes += "above ";
        above.SetVisible(false);
    });
    Tap({500, 900});
    Tap({502, 900});
    EXPECT_EQ(notes, "above ");
    Tap({502, 900});
    Tap({502, 900});
    EXPECT_EQ(notes, "above below below ");

    for (const auto& [pause, at] : {std::pair(30, Vector2{500, 900}), {0, {500, 300}}}) {   // these clicks are meant
        Frames(30);
        above.SetVisible(true);
        notes.clear();
        Tap({500, 900});
        Frames(pause);
        Tap(at);
        EXPECT_EQ(notes, "above below ");
    }

    Frames(30);
    notes.clear();
    above.SetVisible(true);
    above.Get<Button>("ok").SetClick([&] {
        notes += "above ";
        UiRoot::Get().Add(UiRoot::Get().Remove(above));   // as the next offer
    });
    Tap({500, 900});
    Tap({500, 900});
    EXPECT_EQ(notes, "above ");
    above.SetVisible(false);

    notes.clear();
    below.SetVisible(false);
    Tap({500, 900});   // on no window, as on the battle's board
    below.SetVisible(true);
    Tap({500, 900});
    EXPECT_EQ(notes, "below ");
}

TEST_F(Touch, AFingerStillEndsWhenMultiTouchIsSwitchedOff) {
    auto& ok =
        Show(R"(<package><window name="Main"><button name="ok" fill="yes"/></window></package>)").Get<Button>("ok");
    ok.On(UiEvents::TouchBegin, Note("begin"));
    ok.On(UiEvents::TouchEnd, Note("end"));
    Input::Feed({.What = InputEvent::Kind::Down, .Pointer = 0, .Position = {100, 100}});
    Press({500, 900});
    UiRoot::Get().SetMultiTouch(false);
    Release({500, 900});
    EXPECT_EQ(notes, "begin begin end ");
    Tap({500, 900});
    EXPECT_EQ(notes, "begin begin end ");
}

TEST_F(Touch, ACapturedTouchStaysWithItsObject) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <component name="stick" left="0" top="0" size="200 200"/></window></package>)");
    auto& stick = main.Get<UiComponent>("stick");
    stick.On(UiEvents::TouchBegin, [](UiEvent& event) { event.Capture(); });
    stick.On(UiEvents::TouchMove, [this](UiEvent& event) { notes += fmt::format("{} ", event.X); });
    stick.On(UiEvents::TouchEnd, Note("end"));
    main.On(UiEvents::TouchMove, Note("main"));
    Drag({100, 100}, {900, 900}, 2);
    EXPECT_EQ(notes, "500 900 end ");
}

TEST_F(Touch, DropsOneObjectOnAnother) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <label name="slot" left="600" top="600" size="200 200"/>
        <label name="card" left="0" top="0" size="100 100" draggable="yes"/></window></package>)");
    auto &card = main.Get<UiComponent>("card"), &slot = main.Get<UiComponent>("slot");
    card.SetClick(Note("click"));
    card.On(UiEvents::DragStart, Note("start"));
    card.On(UiEvents::DragMove, Note("move"));
    card.On(UiEvents::DragEnd, [&] {
        notes += "end ";
        card.SetTouchable(false);
        if (UiObject* target = UiRoot::Get().TouchTarget()) target->Dispatch("onDrop", 7, &card);
    });
    slot.On("onDrop", [&](UiEvent& event) {
        notes += fmt::format("drop {} from {} ", event.Data.Get<int>().value_or(0), event.Initiator->Name());
    });
    EXPECT_TRUE(slot.HasHandler("onDrop"));
    Drag({50, 50}, {700, 700}, 3);
    EXPECT_EQ(notes, "start move move move end drop 7 from card ");
    EXPECT_EQ(card.Position(), (Vector2{650, 650}));
}

TEST_F(Touch, ADragGoesOnWithAStandInOnTheRoot) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <label name="card" left="0" top="0" size="100 100" draggable="yes"/></window></package>)");
    auto& card = main.Get<UiComponent>("card");
    auto& ghost = UiRoot::Get().Add(MakeUi<Graph>());
    ghost.SetSize(100, 100);
    ghost.SetSortingOrder(1000);
    ghost.SetTouchable(false);
    ghost.On(UiEvents::DragEnd, Note("ghost-end"));
    card.On(UiEvents::DragStart, [&](UiEvent& event) {
        UiRoot::Get().StopDrag(&card);
        UiRoot::Get().StartDrag(ghost, event.TouchId);
    });
    card.On(UiEvents::DragEnd, Note("card-end"));
    Drag({50, 50}, {500, 800});
    EXPECT_EQ(notes, "ghost-end ");
    EXPECT_EQ(card.Position(), Vector2());
    EXPECT_GT(ghost.X(), 400);
}

TEST_F(Touch, HandlersAreWalkedOverASnapshot) {
    UiComponent& main = Show(R"(<package><window name="Main"/></package>)");
    Life listener;
    main.AddClick([&] {
        notes += "first ";
        main.AddClick(Note("added"));
        main.Clear("onOther");
        listener.Renew();
    });
    main.AddClick(Note("second"));
    main.On(UiEvents::Click, listener, Note("of-the-ended"));
    main.FireClick();
    EXPECT_EQ(notes, "first second ");
}

TEST_F(Touch, AFingerSetsASlider) {
    UiComponent& window = Show(R"(<package><window name="Main">
        <progress name="slider" left="100" top="100" size="220 60" slides="yes" value="5" max="10">
          <component name="bar" left="10" right="10" top="0" bottom="0"/>
        </progress></window></package>)");
    auto& slider = window.Get<ProgressBar>("slider");
    EXPECT_EQ(slider.Child("bar")->Width(), 100);
    slider.On(UiEvents::Changed, [&](UiEvent& event) { notes += fmt::format("{} ", *event.Data.Get<double>()); });
    Press({160, 130});
    MoveTo({210, 500});   // the finger may leave the slider
    MoveTo({900, 130});
    Release({900, 130});
    EXPECT_EQ(notes, "2.5 5 10 ");
    EXPECT_EQ(slider.Child("bar")->Width(), 200);
}

TEST_F(Touch, ATappedPictureSoundsLikeAButtonUnlessItIsTheBackground) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <loader name="back" fill="yes"/><loader name="card" size="100 100"/></window></package>)");
    UiRoot::Get().SetSoundPlayer([this](const std::string&) { notes += "sound "; });
    for (const char* name : {"card", "back"}) {
        main.Child(name)->SetClick(Note(name));
        Tap(*main.Child(name));
    }
    EXPECT_EQ(notes, "sound card back ");
}

TEST_F(Touch, OnlyTheInnerButtonAnswers) {
    UiComponent& main = Show(R"(<package><window name="Main"><button name="row" size="500 100" check="yes">
        <button name="go" right="0" size="100 100" sound="horn"/></button></window></package>)");
    UiRoot::Get().SetSoundPlayer([this](const std::string& name) { notes += name + " "; });
    main.Child("row")->SetClick(Note("row"));
    Tap(*main.Child("row/go"));
    EXPECT_EQ(notes, "horn row ");
    EXPECT_FALSE(main.Get<Button>("row").IsSelected());
    Tap({50, 50});
    EXPECT_TRUE(main.Get<Button>("row").IsSelected());
}

}   // namespace
