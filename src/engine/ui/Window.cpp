#include "engine/ui/Window.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/ui/UiRoot.h"

#include <algorithm>

namespace engine {
namespace {

constexpr const char* hookPlace = "a window's hook";

}   // namespace

Window::Window() = default;
Window::~Window() = default;

UiComponent& Window::SetContent(UiPtr<UiComponent> content) {
    if (_content) _content->Dispose();
    if (!content) content = MakeUi<UiComponent>();   // already reported
    _content = &Add(std::move(content));
    SetSize(_content->Width(), _content->Height());
    return *_content;
}

void Window::FullScreen() {
    const UiRoot& root = UiRoot::Get();
    SetPosition(0, 0);
    SetSize(root.Width(), root.Height());
    if (!_content) return;
    _content->SetPosition(0, 0);
    _content->SetSize(root.Width(), root.Height());
}

void Window::Show() {
    UiRoot& root = UiRoot::Get();
    if (_state == State::Hiding) EndHide();
    if (IsShowing()) return root.SetIndex(*this, root.ChildCount());
    const Ref<Window> self = this;
    root.AddGuest(*this, root.ChildCount());
    WantUpdates();
    if (!_isInited) return Load();
    if (self) BeginShow();
}

void Window::Load() {
    if (_isLoading) return;
    _isLoading = true;
    const Ref<Window> self = this;
    for (WindowSource* source : std::vector<WindowSource*>(_sources)) {
        if (source->IsLoaded()) continue;
        source->Load([self] {
            if (self) self->SourceLoaded();
        });
        if (!self) return;
    }
    SourceLoaded();
}

void Window::SourceLoaded() {
    if (_isInited || !std::all_of(_sources.begin(), _sources.end(), [](WindowSource* s) { return s->IsLoaded(); }))
        return;
    const Ref<Window> self = this;
    _isInited = true;
    _isLoading = false;
    CallGuarded(hookPlace, [this] { OnInit(); });
    if (self && IsShowing()) BeginShow();
}

void Window::BeginShow() {
    _state = State::Showing;
    Spawn(_animation, [](Ref<Window> self) -> Task<> {
        // Quiet, because a cancelled animation counts as finished.
        co_await Quiet(self->ShowAnimation());
        if (self) self->EndShow();
    }(this));
}

void Window::EndShow() {
    if (_state != State::Showing) return;
    _state = State::Shown;
    CallGuarded(hookPlace, [this] { OnShown(); });
}

void Window::Hide() {
    if (!IsShowing() || _state == State::Hiding) return;
    if (_state == State::Showing) {
        _animation.Renew();
        EndShow();
    }
    if (_state != State::Shown) return HideNow();   // it never got its content
    _state = State::Hiding;
    Spawn(_animation, [](Ref<Window> self) -> Task<> {
        co_await Quiet(self->HideAnimation());
        if (self) self->EndHide();
    }(this));
}

void Window::HideNow() {
    if (!IsShowing()) return;
    if (_state == State::Showing) EndShow();
    _animation.Renew();
    EndHide();
}

void Window::EndHide() {
    const State before = std::exchange(_state, State::Hidden);
    _animation.Renew();
    if (UiComponent* parent = Parent()) parent->RemoveGuest(*this);
    if (before != State::Hidden) CallGuarded(hookPlace, [this] { OnHidden(); });
}

void Window::OnDispose() {
    if (_state == State::Showing) EndShow();
    if (IsShowing()) EndHide();
    CallGuarded(hookPlace, [this] { OnDestroyed(); });
    for (WindowSource* source : _sources) source->Cancel();
    _sources.clear();
    _content = nullptr;
}

Task<> Window::ShowAnimation() { co_return; }
Task<> Window::HideAnimation() { co_return; }

}   // namespace engine
