#include "engine/diagnostics/Gui.h"

#include "engine/app/Screen.h"
#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/draw/text/RichText.h"
#include "engine/input/Input.h"

#include <optional>
#include <variant>
#include <vector>

namespace engine {
namespace {

constexpr int order = 1000;   // after the layout of the UI
constexpr float margin = 10;

struct Panel {
    Rect area;
    Color color;
};

struct Text {
    Rect area;
    std::string text;
    GuiStyle style;
    TextLayout layout;
};

bool IsSame(const Text& a, const Rect& area, std::string_view text, const GuiStyle& style) {
    const GuiStyle& s = a.style;
    return a.text == text && a.area.W == area.W && a.area.H == area.H && s.FontSize == style.FontSize &&
           s.TextColor == style.TextColor && s.Bold == style.Bold && s.Horizontal == style.Horizontal &&
           s.Vertical == style.Vertical && s.Wrap == style.Wrap && s.Rich == style.Rich;
}

TextLayout LayOut(const Rect& area, std::string_view text, const GuiStyle& style) {
    TextStyle letters{.Size = style.FontSize, .Top = style.TextColor, .Bottom = style.TextColor, .Bold = style.Bold};
    const TextBox box{.Width = area.W,
                      .Height = area.H,
                      .Wrap = style.Wrap,
                      .Horizontal = style.Horizontal,
                      .Vertical = style.Vertical};
    return style.Rich ? TextLayout(ParseRichText(text, letters), box) : TextLayout(text, letters, box);
}

// The draw requests of this frame's hooks, in drawing order.
struct State {
    HookList hooks;
    GuiSkin skin;
    std::vector<std::variant<Panel, Text>> items, lastItems;
    float originX = 0, originY = 0;

    Rect pressed;   // where the pointer went down, as an area without size
    bool isPressed = false;
    std::optional<Rect> focus;   // the text field that is typed into

    Subscription step = Loop::At(Step::Ui).Add(order, [this] { CallHooks(); });
    Subscription painter = Screen::AddPainter(Screen::Gui, [this](Canvas& canvas) { Paint(canvas); });

    void CallHooks();
    void Paint(Canvas& canvas) const;
    Rect Place(const Rect& area) const { return {area.X + originX, area.Y + originY, area.W, area.H}; }
    void AddPanel(const Rect& area, Color color) { items.emplace_back(Panel{Place(area), color}); }
    void AddText(const Rect& area, std::string_view text, const GuiStyle& style);
};
PerRun<State> state;

// The pointer in pixels, y down.
Vector2 Pointer() {
    const Vector2 position = Input::PointerPosition();
    return {position.x, float(Screen::Height()) - position.y};
}

void State::CallHooks() {
    if (Input::PointerWentDown()) {
        pressed = {Pointer().x, Pointer().y, 0, 0};
        isPressed = true;
        focus.reset();
    }
    std::swap(items, lastItems);
    items.clear();
    hooks.Call();
    if (!Input::IsPointerHeld()) isPressed = false;
}

void State::Paint(Canvas& canvas) const {
    for (const auto& item : items) {
        if (const Panel* panel = std::get_if<Panel>(&item)) {
            canvas.Fill(panel->area, panel->color);
        } else if (const Text* text = std::get_if<Text>(&item)) {
            const Canvas::Scope scope(canvas);
            canvas.Clip(text->area);
            text->layout.Draw(canvas, text->area.X, text->area.Y);
        }
    }
}

// Most strings were shown in the last frame too, so their layout is reused.
void State::AddText(const Rect& area, std::string_view text, const GuiStyle& style) {
    if (text.empty()) return;
    const size_t index = items.size();
    Text* last = index < lastItems.size() ? std::get_if<Text>(&lastItems[index]) : nullptr;
    TextLayout layout = last && IsSame(*last, area, text, style) ? std::move(last->layout) : LayOut(area, text, style);
    items.emplace_back(Text{Place(area), std::string(text), style, std::move(layout)});
}

bool IsHeld(const Rect& area) {
    const Rect place = state->Place(area);
    return state->isPressed && place.Contains(state->pressed.X, state->pressed.Y) &&
           place.Contains(Pointer().x, Pointer().y);
}

bool IsClicked(const Rect& area) { return Input::PointerWentUp() && IsHeld(area); }

void RemoveLastLetter(std::string& text) {
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
}

}   // namespace

HookList& Gui::Hooks() { return state->hooks; }
GuiSkin& Gui::Skin() { return state->skin; }

void Gui::Label(const Rect& area, std::string_view text, const GuiStyle& style) { state->AddText(area, text, style); }

void Gui::Box(const Rect& area, std::string_view title) {
    const GuiSkin& skin = Skin();
    state->AddPanel({area.X - 2, area.Y - 2, area.W + 4, area.H + 4}, skin.Frame);
    state->AddPanel(area, skin.Panel);
    GuiStyle style = skin.Text;
    style.Horizontal = Align::Middle;
    state->AddText({area.X, area.Y + margin, area.W, area.H - margin}, title, style);
}

bool Gui::Button(const Rect& area, std::string_view text, const GuiStyle& style) {
    const GuiSkin& skin = Skin();
    state->AddPanel(area, skin.Frame);
    state->AddPanel({area.X + 2, area.Y + 2, area.W - 4, area.H - 4}, IsHeld(area) ? skin.Pressed : skin.Face);
    state->AddText(area, text, style);
    return IsClicked(area);
}

bool Gui::Toggle(const Rect& area, bool isOn, std::string_view text) {
    const Rect mark{area.X, area.Y, area.H, area.H};
    const bool isNowOn = IsClicked(area) ? !isOn : isOn;
    GuiStyle style = Skin().Button;
    state->AddPanel(mark, Skin().Face);
    state->AddText(mark, isNowOn ? "✓" : "", style);
    style.Horizontal = Align::Start;
    state->AddText({area.X + area.H + margin, area.Y, area.W - area.H - margin, area.H}, text, style);
    return isNowOn;
}

std::string Gui::TextField(const Rect& area, std::string text) {
    const Rect place = state->Place(area);
    if (IsClicked(area)) state->focus = place;
    const bool hasFocus = state->focus == place;
    if (hasFocus) {
        Input::SetTextPlace(place);
        for (const Key key : Input::TypedKeys())
            if (key == Key::Backspace) RemoveLastLetter(text);
        text += Input::TypedText();
    }
    GuiStyle style = Skin().Button;
    style.Horizontal = Align::Start;
    state->AddPanel(area, hasFocus ? Skin().Pressed : Skin().Face);
    state->AddText({area.X + margin, area.Y, area.W - 2 * margin, area.H}, hasFocus ? text + "|" : text, style);
    return text;
}

void Gui::Window(const Rect& area, std::string_view title, const Callback<void()>& contents) {
    Box(area, title);
    State& s = *state;
    const float x = s.originX, y = s.originY;
    s.originX += area.X;
    s.originY += area.Y;
    CallGuarded("a window of the developers", contents);
    s.originX = x;
    s.originY = y;
}

}   // namespace engine
