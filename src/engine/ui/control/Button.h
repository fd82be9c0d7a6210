#pragma once

#include "engine/ui/UiComponent.h"

#include <cstdint>
#include <string>

namespace engine {

// A component that reacts to a finger: it shrinks while it is pressed, and shows the pages "up", "down", "selected" of
// its controller "button", if it has one. Its title and icon are the children of these names.
class Button : public UiComponent {
public:
    // A check button ticks and unticks itself, a tab button selects a page of its parent's controller and stays
    // selected while that page is shown.
    enum class Mode : uint8_t { Usual, Check, Tab };

    Button() { SetOpaque(true); }

    Mode Kind() const { return _mode; }
    void SetMode(Mode mode) { _mode = mode; }
    bool IsSelected() const { return _isSelected; }
    void SetSelected(bool selected);

    // A click also sets this controller of the parent; the button is selected while it shows that page.
    void SetTab(std::string controller, std::string page);

    void SetSound(std::string name) { _sound = std::move(name); }   // "none": silent

protected:
    void OnLook(bool isPressed) override;
    void Draw(Canvas& canvas) override;

private:
    friend class UiComponent;
    friend class UiTouches;

    void Answer();   // handles a tap, unless a button inside of it has
    void ShowState();
    void ParentShows(const Controller& controller);

    Mode _mode = Mode::Usual;
    bool _isPressed = false, _isSelected = false;
    std::string _controller, _page, _sound;
};

}   // namespace engine
