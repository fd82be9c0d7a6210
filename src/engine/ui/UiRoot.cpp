#include "engine/ui/UiRoot.h"

#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/PerRun.h"
#include "engine/input/Input.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiTemplate.h"

#include <algorithm>

namespace engine {
namespace {

PerRun<UiRoot> root;

}   // namespace

UiRoot& UiRoot::Get() { return *root; }
UiRoot* UiRoot::Existing() { return root.Existing(); }

UiRoot::UiRoot() : _touches(*this) {
    SetName("UiRoot");
    FitTo(Screen::Width(), Screen::Height());
    _inputHook = Loop::At(Step::UiInput).Add([this] { TakeInput(); });
    _updateHook = Loop::At(Step::Ui).Add([this] { Update(); });
    _resizeHook = Screen::ResizeHooks().Add([this] { FitTo(Screen::Width(), Screen::Height()); });
}

UiRoot::~UiRoot() { EndChildren(); }

void UiRoot::FitTo(int screenWidth, int screenHeight) {
    if (screenWidth <= 0 || screenHeight <= 0) return;
    _pixelsPerUnit = static_cast<float>(screenWidth) / RootWidth;
    _pixelHeight = screenHeight;
    const float height = static_cast<float>(screenHeight) / _pixelsPerUnit;
    if (Width() == RootWidth && Height() == height) return;
    SetSize(RootWidth, height);
    if (_onResized) CallGuarded("the handler of a new screen size", _onResized);
}

void UiRoot::TakeInput() {
    const auto place = [this](Vector2 pixels) {
        return Vector2{pixels.x / _pixelsPerUnit, (static_cast<float>(_pixelHeight) - pixels.y) / _pixelsPerUnit};
    };
    const std::span<const Touch> pointers = Input::Pointers();
    for (size_t i = 0; i < pointers.size() && (i == 0 || _isMultiTouch); ++i) {
        const Touch touch = pointers[i];
        const Vector2 at = place(touch.Position);
        if (touch.Phase == TouchPhase::Began)
            _touches.Begin(touch.Id, at);
        else if (touch.Phase == TouchPhase::Ended)
            _touches.End(touch.Id, at);
        else
            _touches.Move(touch.Id, at);
    }
    if (TextInput* input = _focused.Get()) input->Type(Input::TypedKeys(), Input::TypedText());
}

UiObject* UiRoot::TouchTarget() {
    const Vector2 pixels = Input::PointerPosition();
    return HitTest({pixels.x / _pixelsPerUnit, (static_cast<float>(_pixelHeight) - pixels.y) / _pixelsPerUnit});
}

void UiRoot::Update() {
    // Over lists of their own: whoever is called may start, stop or dispose of others.
    LinkedList<Transition> playing;
    playing.Append(_playing);
    while (Transition* transition = playing.First()) {
        _playing.PushBack(*transition);
        transition->Advance();
    }
    UpdateComponents();
    LinkedList<ScrollPane> moving;
    moving.Append(_moving);
    while (ScrollPane* pane = moving.First()) {
        _moving.PushBack(*pane);
        pane->Advance(Clock::UnscaledDt());
    }
}

void UiRoot::UpdateComponents() {
    bool hasGone = false;
    for (size_t i = 0, count = _updated.size(); i < count; ++i) {
        const Ref<UiComponent> component = _updated[i];
        if (!component)
            hasGone = true;
        else if (component->IsOnRoot())
            CallGuarded("a UI object's update", [&] { component->OnUpdate(Clock::Dt()); });
    }
    if (hasGone) std::erase_if(_updated, [](const Ref<UiComponent>& component) { return !component; });
}

void UiRoot::Joined(UiObject& object) {
    auto* component = dynamic_cast<UiComponent*>(&object);
    if (component && Existing() && object.IsOnRoot()) component->PlayAtOnce();
}

void UiRoot::AddUpdated(UiComponent& component) { Get()._updated.push_back(component); }

void UiRoot::DrawAll(Canvas& canvas) {
    const Canvas::Scope scope(canvas);
    canvas.Scale(_pixelsPerUnit, _pixelsPerUnit);
    canvas.MarkUsualScale();
    DrawChildren(canvas);
}

void UiRoot::Focus(TextInput* input) {
    TextInput* before = _focused.Get();
    if (before == input) return;
    _focused = input;
    if (before) before->Dispatch(UiEvents::FocusOut);
    if (input) input->Dispatch(UiEvents::FocusIn);
}

TextInput* UiRoot::Focused() const { return _focused.Get(); }

void UiRoot::PlaySound(const std::string& name) const {
    if (_hasClickSounds && _playSound) _playSound(name);
}

std::string UiRoot::TextOf(std::string_view key) {
    if (!_findText) return std::string(key);
    if (std::optional<std::string> text = _findText(key)) return std::move(*text);
    if (std::find(_missingTexts.begin(), _missingTexts.end(), key) == _missingTexts.end()) {
        _missingTexts.emplace_back(key);
        Log(LogLevel::Error, "no text for the key \"", key, "\"");
    }
    return "@" + std::string(key);
}

Vector3 UiRoot::ToWorld(Vector2 rootPoint) const {
    const Vector2 pixels = rootPoint * _pixelsPerUnit;
    return _toWorld ? _toWorld({pixels.x, static_cast<float>(_pixelHeight) - pixels.y}) : Vector3();
}

}   // namespace engine
