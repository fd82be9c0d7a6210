#pragma once

#include "engine/core/Hooks.h"

namespace engine {

// The size of what the player sees, in pixels. Without a display it is that of a phone.
class Screen {
public:
    static int Width();
    static int Height();

    // Free of notches and rounded corners; y goes up from the bottom.
    struct Area {
        float X = 0, Y = 0, Width = 0, Height = 0;
    };
    static Area SafeArea();

    // Draws smaller or larger pictures than the window has pixels; the window stays. 0 x 0 is ignored.
    static void SetResolution(int width, int height);

    static HookList& ResizeHooks();

    // For the program: the window has a new size.
    static void FitTo(int windowWidth, int windowHeight);
};

}   // namespace engine
