#include "engine/draw/Window.h"

#include "engine/draw/Canvas.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

[[noreturn]] void Fail(const char* what) { throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError())); }

}   // namespace

Window::Video::Video() {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("no display");
}
Window::Video::~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

void Window::Closer::operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
void Window::Closer::operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
void Window::Closer::operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }

Window::Window(const std::string& title, int width, int height) {
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0 && room.w > 0 && room.h > 0) {
        constexpr float kFrame = 0.94f;   // leaves room for the title bar
        const float fit = std::min({1.f, static_cast<float>(room.w) * kFrame / static_cast<float>(width),
                                    static_cast<float>(room.h) * kFrame / static_cast<float>(height)});
        width = static_cast<int>(static_cast<float>(width) * fit);
        height = static_cast<int>(static_cast<float>(height) * fit);
    }
    _window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                   SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (!_window) Fail("no window");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    _renderer.reset(SDL_CreateRenderer(_window.get(), -1, SDL_RENDERER_PRESENTVSYNC));
    if (!_renderer) _renderer.reset(SDL_CreateRenderer(_window.get(), -1, SDL_RENDERER_SOFTWARE));
    if (!_renderer) Fail("no renderer");
    SDL_AddEventWatch(Watch, this);
}

Window::~Window() { SDL_DelEventWatch(Watch, this); }

int Window::Watch(void* window, SDL_Event* event) {
    auto& self = *static_cast<Window*>(window);
    if (event->type == SDL_WINDOWEVENT) self._mustPresent = true;
    if (event->type == SDL_RENDER_DEVICE_RESET || event->type == SDL_RENDER_TARGETS_RESET) self._mustUpload = true;
    return 0;
}

int Window::Width() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    return width;
}

int Window::Height() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    return height;
}

float Window::PixelsPerPoint() const {
    int width = 0, height = 0;
    SDL_GetWindowSize(_window.get(), &width, &height);
    return width > 0 ? static_cast<float>(Width()) / static_cast<float>(width) : 1;
}

void Window::SetVsync(bool on) { SDL_RenderSetVSync(_renderer.get(), on); }

void Window::FitTexture(int width, int height) {
    if (_texture && _textureWidth == width && _textureHeight == height && !_mustUpload) return;
    _texture.reset(
        SDL_CreateTexture(_renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height));
    if (!_texture) Fail("no texture");
    SDL_SetTextureBlendMode(_texture.get(), SDL_BLENDMODE_NONE);
    _textureWidth = width;
    _textureHeight = height;
    _mustUpload = true;
}

void Window::Show(const Canvas& canvas) {
    const Pixels& pixels = canvas.Result();
    if (pixels.IsEmpty()) return;
    FitTexture(pixels.Width(), pixels.Height());
    const auto upload = [&](const PixelRect& area) {
        const SDL_Rect part{area.Left, area.Top, area.Width(), area.Height()};
        SDL_UpdateTexture(_texture.get(), &part, pixels.Row(area.Top) + area.Left, pixels.Width() * 4);
    };
    const bool hasNews = _mustUpload || !canvas.Changed().empty();
    if (_mustUpload.exchange(false))
        upload({0, 0, pixels.Width(), pixels.Height()});
    else
        std::ranges::for_each(canvas.Changed(), upload);
    if (!_mustPresent.exchange(false) && !hasNews) return;
    SDL_RenderCopy(_renderer.get(), _texture.get(), nullptr, nullptr);
    SDL_RenderPresent(_renderer.get());
}

}   // namespace engine
