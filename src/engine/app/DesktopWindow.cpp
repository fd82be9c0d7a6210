/*
 * Connects an SDL window with the engine: events go in through TakeEvents, pictures come out
 * through Show. Take sorts the events; mouse and finger positions are turned into pixels of the
 * window and then, in TakePointer, into screen coordinates. FitScreen decides which part of the
 * window the screen covers, and both the pointer conversion and the drawing rely on that _view.
 * Show paints on the processor into _canvas and uploads only changed areas to a texture, which the
 * renderer scales into _view.
 */
#include "engine/app/DesktopWindow.h"

#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/QuitSignals.h"
#include "engine/app/Screen.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace engine {
namespace {

using detail::appState;
using Kind = InputEvent::Kind;

// Width divided by height, so the widest shape has the larger number.
constexpr float widestShape = 9.f / 16, slimmestShape = 9.f / 21;

void Require(bool success) {
    if (!success) throw std::runtime_error(SDL_GetError());
}

Key KeyOf(const SDL_KeyboardEvent& event) {
    // The cast takes over SDL's scancodes as key numbers, which stand for places on the keyboard
    // and not for letters. The keypad's Enter counts as the main one.
    return event.keysym.scancode == SDL_SCANCODE_KP_ENTER ? Key::Enter : Key(event.keysym.scancode);
}

// The shape of a phone, a little smaller than the display.
SDL_Point FirstSize() {
    SDL_Rect free{0, 0, 1080, 1920};
    SDL_GetDisplayUsableBounds(0, &free);
    // With 1080 usable rows the height is 972 and the width 546, rounded down.
    const int height = std::min(1920, free.h * 9 / 10);
    return {height * 9 / 16, height};
}

}   // namespace

bool DesktopWindow::IsPossible() {
    const auto isSet = [](const char* name) {
        const char* value = std::getenv(name);
        return value && *value;
    };
    // A variable that is set but empty counts as unset. The trial start of SDL's video part is
    // undone again, since the constructor makes its own.
    if ((!isSet("DISPLAY") && !isSet("WAYLAND_DISPLAY")) || SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return true;
}

DesktopWindow::DesktopWindow(const std::string& title) : _canvas(Screen::Width(), Screen::Height()) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");   // don't report touches as mouse events too
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    // Leaves SIGINT and SIGTERM to the handlers of QuitSignals.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");   // then SDL_QUIT only says that the display is gone
    Require(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    const SDL_Point size = FirstSize();
    _window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                   SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    Require(_window != nullptr);
    _renderer.reset(SDL_CreateRenderer(_window.get(), -1, 0));
    Require(_renderer != nullptr);
    _canvas.UseThreads();
    FitScreen();
}

DesktopWindow::~DesktopWindow() {
    // The texture belongs to the renderer and the renderer to the window, so they go in this
    // order. They are reset here because the members would otherwise outlive the video subsystem,
    // which is closed below.
    _texture = nullptr;
    _renderer = nullptr;
    _window = nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void DesktopWindow::SetIcon(const Picture& picture) {
    constexpr int size = 128;
    Canvas canvas(size, size);
    canvas.Begin(Transparent);
    picture.Draw(canvas, {0, 0, size, size});
    canvas.Finish();
    std::vector<uint32_t> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const Color color = canvas.Result().At(x, y);
            // Packed as one number with alpha in the top byte, which is how ARGB8888 is defined
            // whatever the machine's byte order.
            pixels.push_back(uint32_t(color.A) << 24 | uint32_t(color.R) << 16 | uint32_t(color.G) << 8 | color.B);
        }
    // The surface uses the memory of pixels without copying it, so the vector has to outlive it.
    // SDL_SetWindowIcon makes its own copy, so both can go afterwards.
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), size, size, 32, size * 4, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetWindowIcon(_window.get(), icon);
    SDL_FreeSurface(icon);
}

void DesktopWindow::FitScreen() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    // These minimums keep _view.w at 9 or more, so the divisions by it below and in TakePointer
    // never meet a zero.
    width = std::max(width, 9);
    height = std::max(height, 16);
    // The width is limited first, then the height. A window of 1920 x 1080 gets a view of 607 x
    // 1080 with 656 pixels to its left; one of 1080 x 2600 gets 1080 x 2520 with 40 pixels above
    // and below.
    _view.w = std::min(width, int(float(height) * widestShape));
    _view.h = std::min(height, int(float(_view.w) / slimmestShape));
    _view.x = (width - _view.w) / 2;
    _view.y = (height - _view.h) / 2;
    // Drawing is done by the processor; on larger displays the graphics card enlarges the picture.
    const int drawnWidth = std::min(_view.w, 1080);
    // The height shrinks by the same factor as the width: a view of 2160 x 3840 is drawn as 1080 x
    // 1920.
    Screen::FitTo(drawnWidth, _view.h * drawnWidth / _view.w);
    _isStale = true;
}

void DesktopWindow::TakeEvents() {
    FollowTextField();
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
}

void DesktopWindow::WaitWhilePaused() {
    constexpr int signalCheckMs = 200;
    SDL_Event event;
    // A signal only sets a flag and sends no SDL event, so the wait is cut into short steps to
    // look at it. A restored window ends the loop through Take, which clears the pause.
    while (App::IsPaused() && !App::IsQuitting() && !IsQuitSignalled())
        if (SDL_WaitEventTimeout(&event, signalCheckMs)) Take(event);
}

void DesktopWindow::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return App::Quit();
        case SDL_WINDOWEVENT:
            return TakeWindowEvent(event.window.event);
        case SDL_MOUSEMOTION:
            return TakeMouse(Kind::Move, event.motion.x, event.motion.y);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT) return;
            return TakeMouse(event.type == SDL_MOUSEBUTTONDOWN ? Kind::Down : Kind::Up, event.button.x, event.button.y);
        case SDL_FINGERDOWN:
            return TakeFinger(Kind::Down, event.tfinger);
        case SDL_FINGERMOTION:
            return TakeFinger(Kind::Move, event.tfinger);
        case SDL_FINGERUP:
            return TakeFinger(Kind::Up, event.tfinger);
        case SDL_MOUSEWHEEL:
            return Input::Feed({.What = Kind::Wheel, .Notches = event.wheel.preciseY});
        case SDL_KEYDOWN:
            return Input::Feed({.What = Kind::KeyDown, .Button = KeyOf(event.key)});
        case SDL_KEYUP:
            return Input::Feed({.What = Kind::KeyUp, .Button = KeyOf(event.key)});
        case SDL_TEXTINPUT:
            return Input::Feed({.What = Kind::Text, .Letters = event.text.text});
        default:
            return;
    }
}

void DesktopWindow::TakeWindowEvent(int event) {
    switch (event) {
        case SDL_WINDOWEVENT_CLOSE:
            return App::Close();
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return FitScreen();
        case SDL_WINDOWEVENT_EXPOSED:
            _isStale = true;
            return;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return appState->SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return appState->SetFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED:
            // Focus goes before the pause starts and comes back after it ends, so in both cases
            // the focus hooks find IsPaused false. A separate focus event for the same change does
            // nothing more.
            appState->SetFocus(false);
            return appState->SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
            appState->SetPaused(false);
            return appState->SetFocus(true);
        default:
            return;
    }
}

// Positions of the mouse and of text fields are in window units, which may be coarser than pixels.
SDL_FPoint DesktopWindow::PixelsPerUnit() const {
    // A window 540 units wide with 1080 pixels gives 2 pixels per unit.
    int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
    SDL_GetWindowSize(_window.get(), &width, &height);
    SDL_GetRendererOutputSize(_renderer.get(), &pixelWidth, &pixelHeight);
    return {float(pixelWidth) / float(width), float(pixelHeight) / float(height)};
}

void DesktopWindow::TakeMouse(Kind kind, int x, int y) {
    const SDL_FPoint unit = PixelsPerUnit();
    TakePointer(kind, Input::MouseId, float(x) * unit.x, float(y) * unit.y);
}

void DesktopWindow::FollowTextField() {
    const std::optional<Rect>& place = Input::TextPlace();
    if (place) {
        const SDL_FPoint unit = PixelsPerUnit();
        // The way back from TakePointer: screen to pixels of the window, then to units. With a
        // view 2160 wide that starts at 40, a screen 1080 wide and 2 pixels per unit, X = 100
        // becomes (40 + 100 * 2) / 2 = 120. Y counts downwards here, while TakePointer feeds
        // positions with y up.
        const float scale = float(_view.w) / float(Screen::Width());
        const SDL_Rect field{int((float(_view.x) + place->X * scale) / unit.x),
                             int((float(_view.y) + place->Y * scale) / unit.y), int(place->W * scale / unit.x),
                             int(place->H * scale / unit.y)};
        if (!SDL_RectEquals(&field, &_textField)) SDL_SetTextInputRect(&field);
        _textField = field;
    }
    // Compares with SDL's own state, so text input is started or stopped only when a field appears
    // or disappears.
    if (place.has_value() != (SDL_IsTextInputActive() == SDL_TRUE)) place ? SDL_StartTextInput() : SDL_StopTextInput();
}

void DesktopWindow::TakeFinger(Kind kind, const SDL_TouchFingerEvent& event) {
    int width = 0, height = 0;
    // SDL gives finger positions as fractions of the window, from 0 to 1.
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    TakePointer(kind, FingerNumber(event.fingerId, kind == Kind::Up), event.x * float(width), event.y * float(height));
}

void DesktopWindow::TakePointer(Kind kind, int pointer, float x, float y) {
    // A pointer over the bars gives positions outside the screen, such as a negative x on the
    // left; they are passed on unclamped. The y axis is turned round below: the top edge of the
    // view becomes the screen's height, the bottom edge 0.
    const float across = (x - float(_view.x)) / float(_view.w), down = (y - float(_view.y)) / float(_view.h);
    Input::Feed({.What = kind,
                 .Pointer = pointer,
                 .Position = {across * float(Screen::Width()), (1 - down) * float(Screen::Height())}});
}

// Fingers are numbered from 0; a number is free again once its finger is up.
int DesktopWindow::FingerNumber(SDL_FingerID finger, bool isGone) {
    // Looks for the finger's own place, then for a free one, and only then adds one. If fingers A
    // and B hold 0 and 1 and A is lifted, the next finger gets 0 while B keeps 1. Places are
    // emptied but not erased, since erasing would renumber the fingers behind them.
    auto found = std::find(_fingers.begin(), _fingers.end(), finger);
    if (found == _fingers.end()) found = std::find(_fingers.begin(), _fingers.end(), std::nullopt);
    if (found == _fingers.end()) found = _fingers.emplace(found);
    *found = finger;
    if (isGone) found->reset();
    return int(found - _fingers.begin());
}

void DesktopWindow::MakeTexture() {
    // The initial -1 differs from both values of App::Vsync, so the first frame sets it in any
    // case.
    if (_vsync != App::Vsync()) SDL_RenderSetVSync(_renderer.get(), _vsync = App::Vsync());
    if (_texture && _canvas.Width() == Screen::Width() && _canvas.Height() == Screen::Height()) return;
    _canvas.Resize(Screen::Width(), Screen::Height());
    // A new texture has no defined content, so the whole picture has to be uploaded and not just
    // what changed.
    _canvas.RedrawAll();
    _texture.reset(SDL_CreateTexture(_renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING,
                                     _canvas.Width(), _canvas.Height()));
    Require(_texture != nullptr);
}

void DesktopWindow::Show() {
    MakeTexture();
    _canvas.Begin(Black);
    Screen::Paint(_canvas);
    // Finish comes first in the condition so that it also runs when the window is stale. An
    // unchanged picture isn't presented again, so such a frame doesn't wait for the display
    // either.
    if (!_canvas.Finish() && !_isStale) return;
    _isStale = false;
    const Pixels& pixels = _canvas.Result();
    for (const PixelRect& area : _canvas.Changed()) {
        const SDL_Rect place{area.Left, area.Top, area.Width(), area.Height()};
        // The last argument is the length of a whole row of the picture in bytes, not of the area,
        // because the area's rows lie that far apart. The rest of the texture keeps its earlier
        // content.
        SDL_UpdateTexture(_texture.get(), &place, pixels.Row(area.Top) + area.Left, pixels.Width() * 4);
    }
    // After a present the back buffer's content is undefined, and the copy below doesn't cover the
    // bars.
    SDL_RenderClear(_renderer.get());
    SDL_RenderCopy(_renderer.get(), _texture.get(), nullptr, &_view);
    SDL_RenderPresent(_renderer.get());
}

}   // namespace engine
