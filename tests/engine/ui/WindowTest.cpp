#include "engine/core/Callback.h"
#include "engine/ui/Window.h"

#include "engine/ui/UiFixture.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/List.h"
#include "support/ExpectLog.h"

using namespace engine;

namespace {

constexpr std::string_view package = R"(<package>
    <component name="Row" size="500 100"/>
    <window name="Main">
        <button name="close" left="0" top="0" size="100 100"/>
        <list name="list" item="Row" left="0" top="200" size="500 500" virtual="yes"/>
        <transition name="open"><tween alpha="0 to 1" for="0.2"/></transition>
    </window></package>)";

class PackageSource final : public WindowSource {
public:
    explicit PackageSource(Window& window, bool isThere) : _window(window), _isThere(isThere) {}
    const std::string& FileName() const override { return _name; }
    bool IsLoaded() const override { return _isLoaded; }
    void Load(engine::Callback<void()> onLoaded) override {
        if (!_isThere) return;
        _isLoaded = true;
        _window.SetContent(UiPackage::Make("Test/Main"));
        onLoaded();
    }
    void Cancel() override {}

private:
    std::string _name = "Test";
    Window& _window;
    bool _isThere, _isLoaded = false;
};

class TestWindow final : public Window {
public:
    TestWindow(std::string& notes, bool isThere) : _notes(notes), _source(*this, isThere) { AddSource(_source); }

protected:
    void OnInit() override { Note("init"); }
    void OnShown() override { Note("shown"); }
    void OnHidden() override { Note("hidden"); }
    void OnDestroyed() override { Note("destroyed"); }
    Task<> ShowAnimation() override { co_await Content()->GetTransition("open").Play(); }
    Task<> HideAnimation() override { co_await NextFrame(); }

private:
    void Note(std::string_view what) { _notes += fmt::format("{} ", what); }

    std::string& _notes;
    PackageSource _source;
};

class Windows : public UiFixture {
protected:
    UiPtr<TestWindow> Make(bool isThere = true) {
        UiPackage::Add("Test", package, "Test.xml");
        return MakeUi<TestWindow>(notes, isThere);
    }
};

TEST_F(Windows, HooksAlternate) {
    auto window = Make();
    window->Show();
    EXPECT_EQ(notes, "init ");
    Frames(20);
    EXPECT_EQ(notes, "init shown ");
    window->Show();
    window->Hide();
    window->Hide();
    EXPECT_TRUE(window->IsShowing());
    Frames(2);
    EXPECT_FALSE(window->IsShowing());
    EXPECT_EQ(notes, "init shown hidden ");

    notes.clear();
    window->Show();
    window->Hide();   // cuts the show animation short
    window->Show();   // and this the other one
    EXPECT_EQ(notes, "shown hidden ");
    Frames(20);
    EXPECT_EQ(notes, "shown hidden shown ");
    window = nullptr;
    EXPECT_EQ(notes, "shown hidden shown hidden destroyed ");
}

TEST_F(Windows, ASourceThatFailsLeavesItEmpty) {
    auto window = Make(false);
    window->Show();
    Frames(3);
    EXPECT_TRUE(window->IsShowing());
    EXPECT_EQ(notes, "");
    window->Hide();
    EXPECT_FALSE(window->IsShowing());
}

TEST_F(Windows, CanGoInItsOwnClickWhileEverythingMoves) {
    auto window = Make();
    window->Show();
    auto& list = window->Content()->Get<List>("list");
    list.SetCount(1000);
    Drag({250, 600}, {250, 300});
    EXPECT_TRUE(list.Scroll()->IsMoving());
    window->Content()->GetTransition("open").Play(-1);
    auto& close = window->Content()->Get<Button>("close");
    const Ref<Button> remembered = close;
    Spawn(close.OwnLife(), [](Button* button) -> Task<> {
        while (true) {
            button->SetX(button->X());
            co_await NextFrame();
        }
    }(&close));
    close.AddClick([&] {
        window = nullptr;
        notes += "gone ";
        EXPECT_FALSE(remembered);
        close.SetX(5);   // still whole until the end of the frame
    });
    close.AddClick(Note("too-late"));
    Tap(close);
    EXPECT_TRUE(notes.ends_with("hidden destroyed gone ")) << notes;
    Frames(3);
}

}   // namespace
