#include "framework/log/ExceptionCatcher.h"

#include "engine/app/Screen.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/diagnostics/Gui.h"

#include <mutex>
#include <string>
#include <utility>

namespace game {
namespace {

using engine::Gui;

class Catcher {
public:
    Catcher()
        : _listener([this](engine::LogLevel level, std::string_view line) { Hear(level, line); }),
          _gui(Gui::Hooks().Add([this] { Show(); })) {}

private:
    // Any thread.
    void Hear(engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Exception) return;
        const std::lock_guard lock(_mutex);
        _text = std::string(line) + engine::StackTrace();
    }

    void Show() {
        const std::lock_guard lock(_mutex);
        if (_text.empty()) return;
        const float width = 0.8f * float(engine::Screen::Width()), height = 0.8f * float(engine::Screen::Height());
        const engine::Rect window{width / 8, height / 8, width, height};
        const engine::GuiStyle style{.FontSize = 35, .TextColor = {0, 255, 255, 255}, .Wrap = true};
        Gui::Window(window, "系统提示", [&] {
            Gui::Label({10, 50, width - 10, height - 130}, _text, style);
            if (Gui::Button({width / 2 - 30, height - 70, 80, 50}, "确定")) _text.clear();
        });
    }

    std::mutex _mutex;
    std::string _text;
    engine::LogListener _listener;
    engine::Subscription _gui;
};
engine::PerRun<Catcher> catcher;

}   // namespace

void ExceptionCatcher::Initialize() { catcher.Get(); }

}   // namespace game
