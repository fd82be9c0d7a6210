/*
 * Runs a DesktopWindow on SDL's dummy video driver and checks what passes between it and SDL in
 * both directions: the request for text input, and the events that close the window or end the
 * program. Nothing takes effect until TakeEvents runs.
 */
#include "engine/app/App.h"
#include "engine/app/DesktopWindow.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/control/TextInput.h"

#include <cstdlib>

using namespace engine;

namespace {

// A window without a display.
class DesktopWindowTest : public UiFixture {
protected:
    // The variable must be set before a test body creates its window, because SDL picks the driver
    // when its video part starts.
    DesktopWindowTest() { setenv("SDL_VIDEODRIVER", "dummy", true); }
    ~DesktopWindowTest() override { unsetenv("SDL_VIDEODRIVER"); }
};

TEST_F(DesktopWindowTest, AsksForLettersWhileThePlayerIsWriting) {
    DesktopWindow window("R7");
    const auto asksForLetters = [&] {
        // Frames first let the interface settle; the answer then comes from SDL itself rather than
        // from the window.
        Frames();
        window.TakeEvents();
        return SDL_IsTextInputActive() == SDL_TRUE;
    };
    UiComponent& main = Show(R"(<package><window name="Main"><input name="name" size="500 80"/></window></package>)");
    EXPECT_FALSE(asksForLetters());
    main.Get<TextInput>("name").Focus();
    EXPECT_TRUE(asksForLetters());
    main.SetVisible(false);   // its window closes
    EXPECT_FALSE(asksForLetters());
}

TEST_F(DesktopWindowTest, MayStayOpenUntilItsDisplayIsGone) {
    DesktopWindow window("R7");
    // The handler's false refuses a close request, but the SDL_QUIT below ends the program without
    // regard to it.
    App::SetCloseHandler([] { return false; });
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = SDL_WINDOWEVENT_CLOSE;
    // SDL copies the event into its queue, so the same variable can be changed and pushed again.
    SDL_PushEvent(&event);
    window.TakeEvents();
    EXPECT_FALSE(App::IsQuitting());
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    window.TakeEvents();
    EXPECT_TRUE(App::IsQuitting());
}

}   // namespace
