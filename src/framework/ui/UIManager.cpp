#include "framework/ui/UIManager.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"
#include "engine/ui/KeyTaps.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"

#include <algorithm>
#include <stdexcept>

namespace game {

using engine::Args;

struct WindowKinds {
    engine::OrderedMap<std::type_index, UIManager::Kind> ByType;
};

namespace {

engine::PerRun<WindowKinds> kinds;

// The names of close buttons, and of what leads out of a window or page without one.
constexpr std::string_view closeButtons[] = {"btn_close",  "close_btn",  "btn_return", "button_return", "btn_back",
                                             "btn_cancel", "btn_cancle", "btn_exit",   "btn_ok"};
constexpr std::string_view otherExits[] = {"btn_mask", "mask", "btn_done"};

// As a phone's back key does.
void CloseTopWindow() {
    if (engine::TapByKey(closeButtons) || engine::TapByKey(otherExits)) engine::UiRoot::Get().Focus(nullptr);
}

void Send(engine::EventId<UIEventMsg> event, BasePersenter& presenter, Args args = {}) {
    ZaveDedi::EventMgr().Send(event, UIEventMsg{&presenter, std::move(args)});
}

}   // namespace

void detail::LogWrongArgument(std::string_view window, size_t index, std::string_view expected,
                              const engine::Value& given) {
    engine::Log(engine::LogLevel::Error, window, " was not opened: argument ", index, " must be ", expected,
                ", but is ", given.TypeName());
}

void UIManager::Register(std::type_index type, Kind kind) { kinds->ByType.Set(type, std::move(kind)); }

std::optional<std::type_index> UIManager::FindType(std::string_view className) {
    constexpr std::string_view ending = "Presenter";
    for (const auto& [type, kind] : kinds->ByType)
        if (kind.Name.size() == className.size() + ending.size() && kind.Name.starts_with(className)) return type;
    return std::nullopt;
}

bool UIManager::HasWindow(std::string_view className) { return FindType(className).has_value(); }

std::vector<std::string> UIManager::WindowNames() {
    std::vector<std::string> names;
    for (const auto& [type, kind] : kinds->ByType) names.push_back(kind.Name.substr(0, kind.Name.rfind("Presenter")));
    return names;
}

std::optional<std::type_index> UIManager::AskType(std::string_view className) {
    const auto type = FindType(className);
    if (!type) engine::Log(engine::LogLevel::Error, "there is no window class ", className, "Presenter");
    return type;
}

void UIManager::OnCreate(const std::any&) {
    engine::UiRoot::Get().OnResized([this] { RefreshScreen(); });
}

// The run ends. Windows are destroyed without their hooks, which would use objects that no longer exist.
UIManager::~UIManager() {
    for (auto& entry : _windows) entry.Value.View->Forget();
}

BasePersenter& UIManager::Show(std::type_index type, Args args) {
    // A window that is still closing closes at once. Code that waited for this may hide or destroy the window again.
    if (const Triple* closing = _windows.Find(type); closing && !closing->IsOpen) closing->View->HideNow();
    Triple* known = _windows.Find(type);
    Triple& window = known ? *known : CreateMVP(type);
    BasePersenter& presenter = *window.Presenter;
    BaseView& view = *window.View;
    window.IsOpen = true;
    view.BeginOpening(args);
    if (view.IsShowing()) ResetWindowLayer(view);
    Send(ZKLiteEventConfig::OpenWindow, presenter, std::move(args));
    return presenter;
}

UIManager::Triple& UIManager::CreateMVP(std::type_index type) {
    const Kind* kind = kinds->ByType.Find(type);
    if (!kind) throw std::logic_error("a window without UIManager::Register: " + std::string(type.name()));
    Triple window{kind->MakePresenter(), kind->MakeModel(), kind->MakeView()};
    window.View->Connect(*window.Presenter, *window.Model, kind->Open);
    return _windows.Set(type, std::move(window));
}

BasePersenter* UIManager::ShowWindowWithName(std::string_view className, Args args) {
    const auto type = AskType(className);
    return type ? ShowWindowWithType(*type, std::move(args)) : nullptr;
}

BasePersenter* UIManager::ShowWindowWithType(std::type_index presenterType, Args args) {
    const Kind* kind = kinds->ByType.Find(presenterType);
    if (kind && !kind->Accepts(kind->Name, args)) return nullptr;
    return &Show(presenterType, std::move(args));
}

engine::Completion<> UIManager::ShowWindowAsyncWithName(std::string_view className, Args args) {
    BasePersenter* presenter = ShowWindowWithName(className, std::move(args));
    if (presenter) return WaitClosed(*presenter);
    engine::Completion<> none;
    none.Resolve();
    return none;
}

engine::Completion<> UIManager::WaitClosed(BasePersenter& presenter) {
    BaseView& view = presenter.View();
    view.OnCloseCallback = [&presenter] { Send(ZKLiteEventConfig::CloseWindow, presenter); };
    return view.WaitClosed();
}

void UIManager::Hide(std::type_index type) {
    Triple* window = _windows.Find(type);
    if (!window || !window->IsOpen) return;
    window->IsOpen = false;
    window->View->BeginClosing();
}

void UIManager::HideWindow(std::type_index presenterType) {
    BasePersenter* presenter = FindOpen(presenterType);
    Hide(presenterType);
    if (presenter) Send(ZKLiteEventConfig::CloseWindow, *presenter);
}

BasePersenter* UIManager::FindOpen(std::type_index type) const {
    const Triple* window = _windows.Find(type);
    return window && window->IsOpen ? window->Presenter.get() : nullptr;
}

BasePersenter* UIManager::GetWindowWithName(std::string_view className) const {
    const auto type = AskType(className);
    return type ? FindOpen(*type) : nullptr;
}

std::vector<BasePersenter*> UIManager::GetOpenWindows() const {
    std::vector<BasePersenter*> open;
    for (const auto& [type, window] : _windows)
        if (window.IsOpen) open.push_back(window.Presenter.get());
    return open;
}

bool UIManager::IsOnly(std::initializer_list<std::string_view> presenters) const {
    return std::all_of(_windows.begin(), _windows.end(), [&](const auto& entry) {
        const std::string& name = kinds->ByType.Find(entry.Key)->Name;
        return !entry.Value.IsOpen || std::find(presenters.begin(), presenters.end(), name) != presenters.end();
    });
}

bool UIManager::IsOnlyCityView() const {
    return IsOnly({"CityPresenter", "MainLevelPresenter", "GMPresenter", "ArrowPresenter", "RewardAnimPresenter",
                   "TipHudPresenter", "MainTagPresenter", "TreasureChestPresenter"});
}

bool UIManager::IsOnlyXMainView() const {
    return IsOnly({"XMainPresenter", "GMPresenter", "RewardAnimPresenter", "TipHudPresenter", "GuidePresenter"});
}

// Moves the window to the top of its layer. Closing windows keep their position until they are gone.
void UIManager::ResetWindowLayer(BaseView& win) {
    std::vector<BaseView*> shown;
    for (const auto& [type, window] : _windows)
        if (window.View.get() != &win && window.View->IsShowing()) shown.push_back(window.View.get());
    engine::StableSortBy(shown, [](const BaseView* view) { return std::pair(view->Layer(), view->Index()); });
    const auto isAbove = [](UILayer layer, const BaseView* view) { return layer < view->Layer(); };
    shown.insert(std::upper_bound(shown.begin(), shown.end(), win.Layer(), isAbove), &win);

    int place = 0;
    for (size_t i = 0; i < shown.size(); ++i) {
        place = i > 0 && shown[i]->Layer() == shown[i - 1]->Layer() ? place + 1 : 0;
        shown[i]->SetWinIndex(int(shown[i]->Layer()) + place);
    }
}

void UIManager::RefreshScreen() {
    for (auto& entry : _windows) entry.Value.View->FullScreen();
}

void UIManager::OnUpdate() {
    if (engine::Input::WentDown(engine::Key::Escape)) CloseTopWindow();
    if (_cacheCheck.Tick()) CheckCacheTime();
}

void UIManager::CheckCacheTime() {
    const auto isSpent = [](const Triple& window) {
        return !window.IsOpen && window.View->Cache() == CacheTime::Once && !window.View->IsShowing();
    };
    std::vector<std::type_index> spent;
    for (const auto& [type, window] : _windows)
        if (isSpent(window)) spent.push_back(type);
    for (const std::type_index type : spent)
        if (const Triple* window = _windows.Find(type); window && isSpent(*window)) Destroy(type);
}

void UIManager::CleanAll() {
    // A window may open another one when it closes. The limit is for windows that keep opening each other.
    for (int rounds = 0; rounds < 10 && !_windows.empty(); ++rounds)
        for (const std::type_index type : _windows.Keys()) Destroy(type);
    engine::UiPackage::RemoveAll();
}

void UIManager::Destroy(std::type_index type) {
    Triple* window = _windows.Find(type);
    if (!window) return;
    // One of its own functions may be running, so it is freed at the end of the frame. A hook may open the window
    // again.
    const auto gone = std::make_shared<Triple>(std::move(*window));
    _windows.Remove(type);
    gone->View->Destroy();
    engine::Defer([gone] {});
}

}   // namespace game
