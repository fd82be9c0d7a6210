#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/Hooks.h"
#include "engine/draw/text/TextLayout.h"

#include <string>
#include <string_view>

namespace engine {

struct GuiStyle {
    float FontSize = 28;
    Color TextColor = White;
    bool Bold = false;
    Align Horizontal = Align::Start, Vertical = Align::Start;
    bool Wrap = false;
    bool Rich = false;   // with mark-up
};

// The default styles.
struct GuiSkin {
    GuiStyle Text;
    GuiStyle Button{.Horizontal = Align::Middle, .Vertical = Align::Middle};
    Color Panel{20, 26, 38, 225}, Frame{110, 130, 160, 255}, Face{52, 70, 104, 255}, Pressed{86, 116, 170, 255};
};

// An immediate-mode GUI for developers, drawn over everything else. A hook declares its controls each frame and gets
// their input at once. Positions are in pixels, y down.
//
//     _gui = Gui::Hooks().Add([] {
//         if (Gui::Button({20, 20, 200, 60}, "Win")) WinBattle();
//     });
class Gui {
public:
    static HookList& Hooks();

    static void Label(const Rect& area, std::string_view text, const GuiStyle& style = Skin().Text);
    static void Box(const Rect& area, std::string_view title = {});
    static bool Button(const Rect& area, std::string_view text, const GuiStyle& style = Skin().Button);   // clicked
    static bool Toggle(const Rect& area, bool isOn, std::string_view text);   // returns the new state
    static std::string TextField(const Rect& area, std::string text);         // returns the new string
    // The contents have their origin in its upper left corner.
    static void Window(const Rect& area, std::string_view title, const Callback<void()>& contents);

    static GuiSkin& Skin();
};

}   // namespace engine
