#pragma once

#include <atomic>
#include <memory>
#include <string>

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;
union SDL_Event;

namespace engine {

class Canvas;

// The window on the player's desktop. Runs without a display have none.
class Window {
public:
    // Opens in the middle of the desktop: in the given size, or as large as fits in the same shape. Raises
    // std::runtime_error when there is no display.
    Window(const std::string& title, int width, int height);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // In the display's pixels. A canvas of another size is stretched.
    int Width() const;
    int Height() const;
    // Pixels for each unit in which mouse and window events count: 2 on many fine displays.
    float PixelsPerPoint() const;

    void SetVsync(bool on);

    // Brings what changed in the last frame to the display.
    void Show(const Canvas& canvas);

private:
    struct Closer {
        void operator()(SDL_Window* window) const;
        void operator()(SDL_Renderer* renderer) const;
        void operator()(SDL_Texture* texture) const;
    };
    static int Watch(void* window, SDL_Event* event);
    void FitTexture(int width, int height);

    struct Video {   // first in, last out
        Video();
        ~Video();
    } _video;
    std::unique_ptr<SDL_Window, Closer> _window;
    std::unique_ptr<SDL_Renderer, Closer> _renderer;
    std::unique_ptr<SDL_Texture, Closer> _texture;
    int _textureWidth = 0, _textureHeight = 0;

    // Set by the system at any time: the window was covered, or the display forgot its pictures.
    std::atomic<bool> _mustPresent = true, _mustUpload = true;
};

}   // namespace engine
