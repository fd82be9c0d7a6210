#include "engine/ui/control/TextInput.h"

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/text/Utf8.h"
#include "engine/ui/UiRoot.h"

#include <algorithm>
#include <cmath>

namespace engine {

TextInput::TextInput() {
    SetAutoSize(false, false);
    SetAlign(Align::Start, Align::Middle);
}

void TextInput::SetText(std::string_view text) {
    if (_maxLength > 0) text = Utf16First(text, _maxLength);
    TextField::SetText(text);
    _caret = Text().size();
}

void TextInput::SetPrompt(std::string prompt) {
    _prompt = std::move(prompt);
    Change();
}

void TextInput::SetMaxLength(int units) {
    _maxLength = units;
    SetText(std::string(Text()));
}

void TextInput::SetPassword(bool hidden) {
    _isPassword = hidden;
    Change();
}

std::string TextInput::Shown() const {
    if (Text().empty()) return _prompt;
    if (!_isPassword) return Text();
    std::string dots;
    for (std::string_view rest = Text(); !rest.empty(); TakeCharacter(rest)) dots += "•";
    return dots;
}

void TextInput::Focus() { UiRoot::Get().Focus(this); }
bool TextInput::HasFocus() const { return UiRoot::Existing() && UiRoot::Existing()->Focused() == this; }

void TextInput::OnTap(UiObject*) {
    Focus();
    _caret = Text().size();
}

size_t TextInput::Before(size_t byte) const {
    if (byte > 0) --byte;
    while (byte > 0 && (Text()[byte] & 0xc0) == 0x80) --byte;
    return byte;
}

size_t TextInput::After(size_t byte) const {
    if (byte < Text().size()) ++byte;
    while (byte < Text().size() && (Text()[byte] & 0xc0) == 0x80) ++byte;
    return byte;
}

void TextInput::Replace(size_t from, size_t to, std::string_view letters) {
    std::string text = Text();
    const int room = _maxLength - Utf16Length(text) + Utf16Length(std::string_view(text).substr(from, to - from));
    if (_maxLength > 0) letters = Utf16First(letters, std::max(room, 0));
    text.replace(from, to - from, letters);
    if (text == Text()) return;
    const size_t caret = from + letters.size();
    TextField::SetText(text);
    _caret = caret;
    Dispatch(UiEvents::Changed);
}

void TextInput::Paste() {
    std::string text = App::CopiedText();
    text.erase(text.find_last_not_of(" \t\r\n") + 1);
    std::replace_if(
        text.begin(), text.end(), [](char letter) { return static_cast<unsigned char>(letter) < ' '; }, ' ');
    Replace(_caret, _caret, text);
}

void TextInput::Type(std::span<const Key> keys, std::string_view letters) {
    const Vector2 from = ToGlobal(), to = ToGlobal({Width(), Height()});
    Input::SetTextPlace({from.x, from.y, to.x - from.x, to.y - from.y});
    _caret = std::min(_caret, Text().size());
    if (!letters.empty()) Replace(_caret, _caret, letters);
    const bool hasCtrl = Input::IsHeld(Key::LeftCtrl) || Input::IsHeld(Key::RightCtrl);
    for (const Key key : keys) {
        if (key == Key::Backspace)
            Replace(Before(_caret), _caret, {});
        else if (key == Key::Delete)
            Replace(_caret, After(_caret), {});
        else if (key == Key::Left)
            _caret = Before(_caret);
        else if (key == Key::Right)
            _caret = After(_caret);
        else if (key == Key::Home)
            _caret = 0;
        else if (key == Key::End)
            _caret = Text().size();
        else if (key == Key::V && hasCtrl)
            Paste();
        else if (key == Key::Enter)
            Dispatch(UiEvents::Submit);
    }
}

void TextInput::Draw(Canvas& canvas) {
    {
        const Canvas::Scope scope(canvas);
        if (Text().empty()) canvas.Fade(0.5f);
        Layout().Draw(canvas, 0, 0);
    }
    if (!HasFocus() || std::fmod(Clock::UnscaledTime(), 1.0) > 0.5) return;
    const TextLayout::Caret caret = Layout().CaretAt(Text().empty() ? 0 : _isPassword ? Shown().size() : _caret);
    canvas.Fill({caret.X, caret.Top, 3, caret.Height}, Style().Top);
}

}   // namespace engine
