#include "engine/ui/control/Button.h"

#include "engine/ui/UiRoot.h"

namespace engine {

void Button::OnLook(bool isPressed) {
    _isPressed = isPressed;
    ShowState();
}

void Button::ShowState() {
    Controller* states = FindController("button");
    if (!states) return;
    const int down = states->FindPage("down"), selected = states->FindPage("selected");
    if (_isPressed && down >= 0)
        states->SetIndex(down);
    else
        states->SetIndex(_isSelected && selected >= 0 ? selected : 0);
}

void Button::SetSelected(bool selected) {
    if (selected == _isSelected) return;
    _isSelected = selected;
    ShowState();
}

void Button::SetTab(std::string controller, std::string page) {
    _mode = Mode::Tab;
    _controller = std::move(controller), _page = std::move(page);
    Controller* found = Parent() ? Parent()->FindController(_controller) : nullptr;
    if (!found) return;
    ParentShows(*found);
    found->OnChanged([self = Ref<Button>(this), found] {
        if (self) self->ParentShows(*found);
    });
}

void Button::ParentShows(const Controller& controller) {
    if (controller.Name() == _controller) SetSelected(controller.Index() == controller.FindPage(_page));
}

void Button::Answer() {
    if (_sound != "none") UiRoot::Get().PlaySound(_sound);
    if (_mode == Mode::Check) {
        SetSelected(!_isSelected);
        Dispatch(UiEvents::Changed, _isSelected);
    } else if (_mode == Mode::Tab && Parent()) {
        if (Controller* controller = Parent()->FindController(_controller)) controller->SetPage(_page);
    }
}

void Button::Draw(Canvas& canvas) {
    // A button that fills the screen is a backdrop and doesn't shrink, or its edges would show.
    const UiRoot& root = UiRoot::Get();
    if (_isPressed && (Width() < root.Width() - 1 || Height() < root.Height() - 1)) {
        // About its middle, whatever its pivot.
        constexpr float smaller = 0.95f;
        canvas.Move(Width() * (1 - smaller) / 2, Height() * (1 - smaller) / 2);
        canvas.Scale(smaller, smaller);
    }
    UiComponent::Draw(canvas);
}

}   // namespace engine
