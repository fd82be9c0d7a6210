/*
 * Draws the screen's picture by calling the registered painters in order, and keeps the sizes of
 * picture and window in one shared state. Changes of the picture's size go through Resize, which
 * calls the resize hooks only when a number really differs. Painters get their canvas from the
 * shared state, where it is set only for the length of Paint.
 */
#include "engine/app/Screen.h"

#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"

#include <cmath>

namespace engine {
namespace {

struct State {
    int windowWidth = 1080, windowHeight = 1920;
    int width = 1080, height = 1920;
    HookList resizeHooks, painters;
    Canvas* canvas = nullptr;   // of the picture that is being drawn
};
PerRun<State> state;

void Resize(int width, int height) {
    if (width == state->width && height == state->height) return;
    // The new size is stored first, so hooks that ask for Width or Height already see it.
    state->width = width;
    state->height = height;
    state->resizeHooks.Call();
}

}   // namespace

int Screen::Width() { return state->width; }
int Screen::Height() { return state->height; }
Screen::Area Screen::SafeArea() { return {0, 0, float(state->width), float(state->height)}; }
HookList& Screen::ResizeHooks() { return state->resizeHooks; }

void Screen::SetResolution(int width, int height) {
    if (width > 0 && height > 0) Resize(width, height);
}

Subscription Screen::AddPainter(int order, Callback<void(Canvas&)> paint) {
    return state->painters.Add(order, [paint = std::move(paint)] {
        const Canvas::Scope scope(*state->canvas);
        paint(*state->canvas);
    });
}

void Screen::Paint(Canvas& canvas) {
    state->canvas = &canvas;
    state->painters.Call();
    state->canvas = nullptr;
}

Pixels Screen::Picture() {
    Canvas canvas(Width(), Height());
    canvas.Begin(Black);
    Paint(canvas);
    canvas.Finish();
    return canvas.Result();
}

// A resolution set with SetResolution keeps its ratio to the window's size.
void Screen::FitTo(int windowWidth, int windowHeight) {
    State& s = *state;
    // Taken before the window's size is overwritten. A picture of 540 x 960 in a window of 1080 x
    // 1920 has the ratio 0.5 both ways, so a new window of 800 x 1600 gives 400 x 800.
    const double across = double(s.width) / s.windowWidth, down = double(s.height) / s.windowHeight;
    s.windowWidth = windowWidth;
    s.windowHeight = windowHeight;
    Resize(int(std::lround(across * windowWidth)), int(std::lround(down * windowHeight)));
}

}   // namespace engine
