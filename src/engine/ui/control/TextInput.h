#pragma once

#include "engine/input/Key.h"
#include "engine/ui/control/TextField.h"

#include <span>
#include <string>
#include <string_view>

namespace engine {

// A line that the player types. Events: Changed, Submit, FocusIn, FocusOut.
class TextInput final : public TextField {
public:
    TextInput();

    void SetText(std::string_view text) override;   // cut to the maximum length
    void SetPrompt(std::string prompt);             // shown while nothing is typed
    void SetMaxLength(int units);                   // in 16-bit units; 0: any
    void SetPassword(bool hidden);                  // shows dots

    void Focus();
    bool HasFocus() const;

    // For the root: what was typed in this frame. Ctrl+V pastes.
    void Type(std::span<const Key> keys, std::string_view letters);

    UiObject* HitTest(Vector2 point) override { return Contains(point) ? this : nullptr; }

protected:
    void Draw(Canvas& canvas) override;
    void OnTap(UiObject* through) override;
    std::string Shown() const override;

private:
    void Paste();
    void Replace(size_t from, size_t to, std::string_view letters);
    size_t Before(size_t byte) const;
    size_t After(size_t byte) const;

    std::string _prompt;
    size_t _caret = 0;   // a byte of the text
    int _maxLength = 0;
    bool _isPassword = false;
};

}   // namespace engine
