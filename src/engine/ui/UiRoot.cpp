#include "engine/ui/UiRoot.h"

#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiPath.h"
#include "engine/ui/Window.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextInput.h"
#include "engine/ui/package/UiTemplate.h"

#include <algorithm>

namespace engine {
namespace {

PerRun<UiRoot> root;

std::optional<Vector2> FindTapPixels(std::string_view name) {
    UiRoot* shown = UiRoot::Existing();
    const auto place = shown ? shown->FindTapPlace(name) : std::nullopt;
    if (!place) return {};
    const Vector2 pixels = *place * shown->PixelsPerUnit();
    return Vector2{pixels.x, static_cast<float>(Screen::Height()) - pixels.y};
}

}   // namespace

UiRoot& UiRoot::Get() { return *root; }
UiRoot* UiRoot::Existing() { return root.Existing(); }

UiRoot::UiRoot() : _touches(*this) {
    SetName("UiRoot");
    FitTo(Screen::Width(), Screen::Height());
    _inputHook = Loop::At(Step::UiInput).Add([this] { TakeInput(); });
    _updateHook = Loop::At(Step::Ui).Add([this] { Update(); });
    SetTapTargets(FindTapPixels);
    _resizeHook = Screen::ResizeHooks().Add([this] { FitTo(Screen::Width(), Screen::Height()); });
    _painter = Screen::AddPainter(Screen::Ui, [this](Canvas& canvas) { DrawAll(canvas); });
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
    const std::span<const Touch> pointers = Input::Pointers();
    for (size_t i = 0; i < pointers.size(); ++i) {
        const Touch touch = pointers[i];
        const Vector2 at = FromPixels(touch.Position);
        if (touch.Phase == TouchPhase::Ended)
            _touches.End(touch.Id, at);
        else if (touch.Phase != TouchPhase::Began)
            _touches.Move(touch.Id, at);
        else if (i == 0 || _isMultiTouch)
            _touches.Begin(touch.Id, at);
    }
    if (const float notches = Input::Wheel(); notches != 0) _touches.TurnWheel(TouchPlace(), notches);
    if (TextInput* input = _focused.Get(); input && input->IsShownOnRoot())
        input->Type(Input::TypedKeys(), Input::TypedText());
}

UiObject* UiRoot::TouchTarget() { return HitTest(TouchPlace()); }

Vector2 UiRoot::TouchPlace(int touchId) const {
    if (const auto place = _touches.PlaceOf(touchId)) return *place;
    return FromPixels(Input::PointerPosition());
}

Vector2 UiRoot::FromPixels(Vector2 pixels) const {
    return {pixels.x / _pixelsPerUnit, (static_cast<float>(_pixelHeight) - pixels.y) / _pixelsPerUnit};
}

void UiRoot::Update() {
    // Iterates over separate lists, since a callee may start, stop or dispose of others.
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
    UpdateHosts();
}

void UiRoot::UpdateComponents() {
    bool hasGone = false;
    for (size_t i = 0, count = _updated.size(); i < count; ++i) {
        const Ref<UiComponent> component = _updated[i];
        if (!component)
            hasGone = true;
        else if (component->IsOnRoot())
            CallGuarded("a UI object's update", [&] { component->OnFrame(Clock::Dt()); });
    }
    if (hasGone) std::erase_if(_updated, [](const Ref<UiComponent>& component) { return !component; });
}

void UiRoot::AddHost(Graph& graph) {
    if (std::find(_hosts.begin(), _hosts.end(), Ref<Graph>(graph)) == _hosts.end()) _hosts.push_back(graph);
}

// Graphs aren't notified when their window is shown or hidden, so they are checked in every frame.
void UiRoot::UpdateHosts() {
    std::erase_if(_hosts, [](const Ref<Graph>& graph) { return !graph || !graph->Hosted(); });
    for (size_t i = 0; i < _hosts.size(); ++i) _hosts[i]->ShowHosted();
}

void UiRoot::Joined(UiObject& object) {
    if (!Existing()) return;
    Existing()->_touches.Reopened(object);
    auto* component = dynamic_cast<UiComponent*>(&object);
    if (component && object.IsOnRoot()) component->PlayAtOnce();
}

void UiRoot::AddUpdated(UiComponent& component) { Get()._updated.push_back(component); }

namespace {

bool IsWindowNamed(const UiObject& object, std::string_view name) {
    if (object.Name() == name) return true;
    const auto* component = dynamic_cast<const UiComponent*>(&object);
    if (const auto* window = dynamic_cast<const Window*>(&object)) component = window->Content();
    return component && component->Origin().starts_with(std::string(name) + "/");
}

}   // namespace

std::optional<Vector2> UiRoot::FindTapPlace(std::string_view path) {
    const std::string_view first = path.substr(0, path.find('/'));
    UiObject* found = nullptr;
    for (int i = ChildCount(); i-- > 0 && !found;)
        if (ChildAt(i)->IsShown() && IsWindowNamed(*ChildAt(i), first)) found = ChildAt(i);
    if (found && first.size() < path.size()) found = FindPart(*found, path.substr(first.size() + 1));
    if (!found || !found->IsShownOnRoot()) return {};
    // While a list moves, a tap would only stop it.
    for (const UiComponent* parent = found->Parent(); parent; parent = parent->Parent())
        if (parent->Scroll() && parent->Scroll()->IsMoving()) return {};
    const Vector2 middle = found->ToRoot({found->Width() / 2, found->Height() / 2});
    const UiObject* hit = HitTest(middle);
    if (!hit || !hit->IsInside(*found) || _touches.IsStray(*hit, middle)) return {};
    return middle;
}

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
    const Camera* camera = Camera::Main();
    const Vector2 pixels = rootPoint * _pixelsPerUnit;
    return camera ? camera->ScreenToWorld({pixels.x, static_cast<float>(_pixelHeight) - pixels.y}) : Vector3();
}

Vector2 UiRoot::FromWorld(Vector3 point) const {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const ScreenPoint pixels = camera->WorldToScreen(point);
    return FromPixels({pixels.x, pixels.y});
}

}   // namespace engine
