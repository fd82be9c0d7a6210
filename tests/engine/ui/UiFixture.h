#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>

// A screen of 1080 x 1920 units with a scripted finger.
class UiFixture : public testing::Test {
protected:
    void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) _loop.Frame(1 / 60.);
    }

    void Press(engine::Vector2 at) { Feed(engine::InputEvent::Kind::Down, at); }
    void MoveTo(engine::Vector2 at) { Feed(engine::InputEvent::Kind::Move, at); }
    void Release(engine::Vector2 at) { Feed(engine::InputEvent::Kind::Up, at); }
    void Tap(engine::Vector2 at) {
        Press(at);
        Release(at);
    }
    void Tap(engine::UiObject& object) { Tap(MiddleOf(object)); }
    void Drag(engine::Vector2 from, engine::Vector2 to, int frames = 6) {
        Press(from);
        for (int i = 1; i <= frames; ++i) MoveTo(from + (to - from) * (float(i) / float(frames)));
        Release(to);
    }
    static engine::Vector2 MiddleOf(engine::UiObject& object) {
        return object.ToRoot({object.Width() / 2, object.Height() / 2});
    }

    // Adds a package named "Test" and shows its component "Main".
    engine::UiComponent& Show(std::string_view xml) {
        engine::UiPackage::Add("Test", xml, "Test.xml");
        return engine::UiRoot::Get().Add(engine::UiPackage::Make("Test/Main"));
    }

    std::string notes;   // what happened, in its order
    engine::Callback<void()> Note(std::string what) {
        return [this, what] { notes += what + " "; };
    }

private:
    void Feed(engine::InputEvent::Kind kind, engine::Vector2 at) {
        engine::InputEvent event;
        event.What = kind;
        event.Pointer = 1;
        event.Position = {at.x, 1920 - at.y};
        engine::Input::Feed(event);
        Frames();
    }

    engine::Loop _loop{engine::Loop::Time::Virtual};
    engine::Subscription _input = engine::Loop::At(engine::Step::Events).Add(-1000, engine::Input::BeginFrame);
};
