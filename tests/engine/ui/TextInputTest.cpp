#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/control/TextInput.h"

using namespace engine;

namespace {

class Typing : public UiFixture {
protected:
    Typing() { detail::appState->options.Headless = true; }

    void Type(std::initializer_list<Key> keys, std::string letters = "") {
        for (const Key key : keys) Input::Feed({.What = InputEvent::Kind::KeyDown, .Button = key});
        if (!letters.empty()) Input::Feed({.What = InputEvent::Kind::Text, .Letters = std::move(letters)});
        Frames();
        for (const Key key : keys) Input::Feed({.What = InputEvent::Kind::KeyUp, .Button = key});
        Frames();
    }
};

TEST_F(Typing, PastesAtTheCaretInOneLine) {
    auto& name = Show(R"(<package><window name="Main"><input name="name" size="500 80" max="12"/></window></package>)")
                     .Get<TextInput>("name");
    name.On(UiEvents::Changed, [&] { notes += name.Text() + ";"; });
    Tap(name);
    EXPECT_EQ(Input::TextPlace(), (Rect{0, 0, 500, 80}));   // for input methods
    Type({}, "Anne!");
    Type({Key::Left});
    App::CopyText(" Bonny\r\n");
    Type({Key::LeftCtrl, Key::V});
    EXPECT_EQ(notes, "Anne!;Anne Bonny!;");
    App::CopyText("1\n2\t3");
    Type({Key::RightCtrl, Key::V});   // as much as there is room for
    EXPECT_EQ(name.Text(), "Anne Bonny1!");
    Type({Key::V}, "v");
    EXPECT_EQ(name.Text(), "Anne Bonny1!");
    name.SetText("");
    Type({Key::LeftCtrl, Key::V});
    EXPECT_EQ(name.Text(), "1 2 3");
}

}   // namespace
