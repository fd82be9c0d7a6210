#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/picture/Picture.h"
#include "engine/input/Input.h"

#include <SDL2/SDL.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// The program's window: shows the screen and reports the player's input. The screen keeps the shape of a phone, with
// bars beside it where the window is wider.
class DesktopWindow {
public:
    // Whether this machine has a display at all.
    static bool IsPossible();

    explicit DesktopWindow(const std::string& title);   // throws std::runtime_error
    ~DesktopWindow();
    DesktopWindow(const DesktopWindow&) = delete;
    DesktopWindow& operator=(const DesktopWindow&) = delete;

    void SetIcon(const Picture& picture);
    void TakeEvents();
    // Blocks while the game is paused.
    void WaitWhilePaused();
    void Show();

private:
    template <class T, void (*Destroy)(T*)>
    struct Destroyer {
        void operator()(T* object) const { Destroy(object); }
    };
    template <class T, void (*Destroy)(T*)>
    using Owned = std::unique_ptr<T, Destroyer<T, Destroy>>;

    void Take(const SDL_Event& event);
    void TakeWindowEvent(int event);
    void TakePointer(InputEvent::Kind kind, int pointer, float x, float y);   // pixels of the window, y down
    void TakeMouse(InputEvent::Kind kind, int x, int y);
    void TakeFinger(InputEvent::Kind kind, const SDL_TouchFingerEvent& event);
    void FollowTextField();
    SDL_FPoint PixelsPerUnit() const;
    int FingerNumber(SDL_FingerID finger, bool isGone);
    void FitScreen();
    void MakeTexture();

    Owned<SDL_Window, SDL_DestroyWindow> _window;
    Owned<SDL_Renderer, SDL_DestroyRenderer> _renderer;
    Owned<SDL_Texture, SDL_DestroyTexture> _texture;
    Canvas _canvas;
    SDL_Rect _view{};        // of the screen in the window, in pixels of the window
    SDL_Rect _textField{};   // the last one that was reported, in window units
    std::vector<std::optional<SDL_FingerID>> _fingers;
    int _vsync = -1;
    bool _isStale = true;   // the window has lost its picture
};

}   // namespace engine
