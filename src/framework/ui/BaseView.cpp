#include "framework/ui/BaseView.h"

#include "engine/app/Screen.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/ui/Transition.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

namespace game {

BaseView::BaseView() = default;

using engine::Args;
using engine::Clock;
using engine::Task;
using engine::UiRoot;

void BasePersenter::Close() { ZaveDedi::UIMgr().Hide(typeid(*this)); }

BaseView::~BaseView() = default;

void BaseView::SetConfig(std::string_view package, UILayer layer, CacheTime cache, std::string_view component) {
    _pkgName = package;
    _layer = layer;
    _cache = cache;
    _uiSource = std::make_unique<WindowPackageSource>(*this, _pkgName, std::string(component));
}

void BaseView::Connect(BasePersenter& presenter, BaseModel& model, OpenCall open) {
    _open = open;
    _presenter = &presenter;
    _model = &model;
    presenter._view = this;
    presenter._model = &model;
    model._presenter = &presenter;
    _createTime = Clock::RealTime();
    SetUIConfig();
    SetName(_pkgName + "_Win");
    AddSource(*_uiSource);
}

Task<> BaseView::DoOpenAnimation() {
    if (engine::Transition* open = FindOpenTransition()) open->Play();
    co_await engine::NextFrame();   // the content is visible from then on, and keeps moving
}
Task<> BaseView::DoCloseAnimation() { co_await engine::NextFrame(); }

engine::Transition* BaseView::FindOpenTransition() const {
    engine::Transition* open = Content()->FindTransition("Open");
    return open ? open : Content()->FindTransition("open");
}

bool BaseView::IsOpeningFinished() const {
    if (!_presenter->GetIsLoadDone() || _isClosing || Clock::UnscaledTime() < _tapsHeldUntil) return false;
    const engine::Transition* open = FindOpenTransition();
    return !open || !open->IsPlaying();
}

engine::UiObject* BaseView::HitTest(engine::Vector2 point) {
    const bool isOpening = !_presenter->GetIsLoadDone() && Content() && Content()->IsTouchable();
    return isOpening && Content()->HitTest(point) ? this : Window::HitTest(point);
}

void BaseView::HoldTaps(float seconds) { _tapsHeldUntil = Clock::UnscaledTime() + seconds; }

void BaseView::BindClick(engine::UiObject& part, engine::Callback<void()> handler) {
    part.SetClick([this, handler = std::move(handler)] {
        if (_presenter->GetIsLoadDone() && !_isClosing) handler();
    });
}

void BaseView::CloseOnClick(std::string_view path) {
    BindClick(Part(path), [this] { Close(); });
}

void BaseView::BindLateClick(engine::UiObject& part, engine::Callback<void()> handler) {
    part.SetClick([this, handler = std::move(handler)] {
        if (IsOpeningFinished()) handler();
    });
}

void BaseView::CloseOnLateClick(std::string_view path) {
    BindLateClick(Part(path), [this] { Close(); });
}

// Calls the presenter, the model and the view. An exception in one doesn't keep the others from being called.
template <class Call>
void BaseView::CallParts(Call call) {
    for (IUILife* part :
         {static_cast<IUILife*>(_presenter), static_cast<IUILife*>(_model), static_cast<IUILife*>(this)})
        engine::CallGuarded(_pkgName.c_str(), [&] { call(*part); });
}

void BaseView::BeginOpening(Args args) {
    SetTouchable(true);
    const bool takesAll = _presenter->TakesNewArgs();
    if (!takesAll) _args.clear();
    if (takesAll && _presenter->GetIsLoadDone())
        engine::CallGuarded(_pkgName.c_str(), [&] { _open(*_presenter, args); });
    else
        _args.push_back(std::move(args));
    _isOpen = true;
    Show();
}

void BaseView::BeginClosing() {
    _isClosing = true;
    SetTouchable(false);
    Hide();
    if (_isOpen && !Content()) EndOpening();
}

void BaseView::OnInit() {
    FullScreen();
    FitSafeArea();
    Content()->SetVisible(false);
    CallParts([](IUILife& part) { part.OnCreated(); });
}

void BaseView::FitSafeArea() {
    const UiRoot& root = UiRoot::Get();
    const engine::Screen::Area safe = engine::Screen::SafeArea();
    const float top = float(engine::Screen::Height()) - safe.Y - safe.Height;
    if (engine::UiObject* bar = Content()->Child("ResBar"); bar && top > 0) bar->SetY(top / root.PixelsPerUnit());
    if (engine::UiObject* bar = Content()->Child("BottomBar"); bar && safe.Y > 0) {
        constexpr float barHeight = 176;
        const float height = safe.Y / root.PixelsPerUnit() + barHeight;
        bar->SetY(bar->Y() + bar->Height() - height);
        bar->SetHeight(height);
    }
}

Task<> BaseView::ShowAnimation() {
    const int64_t begun = Clock::FrameNumber();
    co_await DoOpenAnimation();
    // Let the code that opened the window finish before calling back.
    if (Clock::FrameNumber() == begun) co_await engine::NextFrame();
}

Task<> BaseView::HideAnimation() { return DoCloseAnimation(); }

void BaseView::OnShown() {
    if (!_presenter) return;
    for (const Args& args : std::exchange(_args, {}))
        engine::CallGuarded(_pkgName.c_str(), [&] { _open(*_presenter, args); });
    CallParts([&](IUILife& part) {
        if (&part == static_cast<IUILife*>(this)) Content()->SetVisible(true);
        part.OnOpened();
    });
    _presenter->_isLoadDone = true;
}

void BaseView::OnFrame(float dt) {
    if (_presenter && Content()) CallParts([dt](IUILife& part) { part.OnUpdate(dt); });
}

void BaseView::OnHidden() {
    if (!_presenter) return;
    _hideTime = Clock::RealTime();
    CallParts([this](IUILife& part) {
        if (&part == static_cast<IUILife*>(this)) Content()->SetVisible(false);
        part.OnClosed();
    });
    EndOpening();
}

void BaseView::EndOpening() {
    _presenter->_isLoadDone = false;
    _args.clear();
    CallParts([](IUILife& part) { part._openLife.Renew(); });
    _isOpen = _isClosing = false;
    if (const auto callback = OnCloseCallback) engine::CallGuarded(_pkgName.c_str(), callback);
    // After a scene change, the code that waits for the window belongs to the previous scene, so it is cancelled.
    engine::Completion<> closed = std::exchange(_closed, {});
    if (_isDestroyed)
        closed.Cancel();
    else
        closed.Resolve();
}

engine::Completion<> BaseView::WaitClosed() { return _closed; }

void BaseView::SetWinIndex(int index) {
    _index = index;
    UiRoot& root = UiRoot::Get();
    root.SetIndex(*this, root.ChildCount());
}

void BaseView::Destroy() {
    _isDestroyed = true;
    Dispose();
    if (_isOpen) EndOpening();   // it never got its content
    for (IUILife* part :
         {static_cast<IUILife*>(this), static_cast<IUILife*>(_model), static_cast<IUILife*>(_presenter)}) {
        engine::CallGuarded(_pkgName.c_str(), [&] { part->OnDestroy(); });
        part->_life.Renew();
    }
}

void BaseView::Forget() {
    _presenter = nullptr;
    OnCloseCallback = nullptr;
}

}   // namespace game
