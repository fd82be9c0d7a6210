#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/Hooks.h"
#include "engine/draw/Canvas.h"

namespace engine {

// The picture that the player sees. Without a display it has the size of a phone, and nothing is drawn until a picture
// is requested.
class Screen {
public:
    static int Width();   // pixels
    static int Height();

    // Free of notches and rounded corners; y goes up from the bottom.
    struct Area {
        float X = 0, Y = 0, Width = 0, Height = 0;
    };
    static Area SafeArea();

    // Draws smaller or larger pictures than the window has pixels; the window stays. 0 x 0 is ignored.
    static void SetResolution(int width, int height);

    static HookList& ResizeHooks();

    // Draws each picture of the screen, in pixels, after those of a lower order. Drawing changes nothing else: it is
    // left out without a display.
    enum Order { World = 0, Ui = 100, Gui = 200 };
    static Subscription AddPainter(int order, Callback<void(Canvas&)> paint);

    // The screen as it is now, with and without a display.
    static Pixels Picture();

    // For the program.
    static void FitTo(int windowWidth, int windowHeight);
    static void Paint(Canvas& canvas);
};

}   // namespace engine
