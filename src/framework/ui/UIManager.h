#pragma once

#include "engine/app/Host.h"
#include "engine/core/Clock.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/task/Completion.h"
#include "engine/core/value/TypeName.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/Window.h"
#include "framework/ui/WindowArgs.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace game {

// The payload of ZKLiteEventConfig::OpenWindow and CloseWindow.
struct UIEventMsg {
    BasePersenter* Presenter;
    engine::Args Args;
};

// The arguments fit the presenter's Open function.
template <class Presenter, class... Given>
concept OpensWith = detail::OpenParametersOf<Presenter>::template Takes<Given...>();

// Owns the windows. There is at most one per presenter class; it is either open, or hidden and cached for the next
// opening. framework/ui/Window.h shows how to write one.
class UIManager : public engine::Module {
public:
    ~UIManager() override;

    // Call it once for each window, in the feature's Register function.
    template <class Presenter>
    static void Register();
    static bool HasWindow(std::string_view className);   // "Mail": whether there is a MailPresenter
    static std::vector<std::string> WindowNames();       // "Mail" and all others, in the order of their registration

    // Opens a window on top of its layer, with the arguments of the presenter's Open. The content exists when the call
    // returns; Open and the OnOpened hooks follow after the animation. A window that is already open is only raised,
    // see BasePersenter::TakesNewArgs.
    template <class T, class... Given>
    requires OpensWith<T, Given...> T& ShowWindow(Given&&... given) {
        return static_cast<T&>(Show(typeid(T), detail::OpenParametersOf<T>::Pack(std::forward<Given>(given)...)));
    }
    // The result completes when the window has closed. It is cancelled if a scene change destroys the window.
    template <class T, class... Given>
    requires OpensWith<T, Given...> engine::Completion<> ShowWindowAsync(Given&&... given) {
        return WaitClosed(ShowWindow<T>(std::forward<Given>(given)...));
    }

    // For callers that can't include the window: "Mail" opens MailPresenter. Logs an error and returns null if there is
    // no such class or the arguments don't fit its Open.
    BasePersenter* ShowWindowWithName(std::string_view className, engine::Args args = {});
    BasePersenter* ShowWindowWithType(std::type_index presenterType, engine::Args args = {});
    engine::Completion<> ShowWindowAsyncWithName(std::string_view className, engine::Args args = {});

    // Does nothing if the window is not open. The second form also sends CloseWindow.
    template <class T>
    void HideWindow() {
        Hide(typeid(T));
    }
    void HideWindow(std::type_index presenterType);

    // These return null unless the window is open.
    template <class T>
    T* GetWindow() const {
        return static_cast<T*>(FindOpen(typeid(T)));
    }
    BasePersenter* GetWindowWithName(std::string_view className) const;
    std::vector<BasePersenter*> GetOpenWindows() const;

    bool IsOnlyCityView() const;   // whether no window is open above the city

    void RefreshScreen();   // fits all windows to the screen
    void CleanAll();        // destroys all windows and releases all packages

    void OnCreate(const std::any& parameter) override;
    void OnUpdate() override;

    // Nothing in the game calls this yet.
    bool IsOnlyXMainView() const;   // the same for the battle

private:
    struct Kind {
        std::string Name;
        std::unique_ptr<BasePersenter> (*MakePresenter)();
        engine::UiPtr<BaseView> (*MakeView)();
        std::unique_ptr<BaseModel> (*MakeModel)();
        bool (*Accepts)(std::string_view window, const engine::Args& args);
        BaseView::OpenCall Open;
    };
    friend class BasePersenter;
    friend struct WindowKinds;

    // View and model go before the presenter that they call.
    struct Triple {
        std::unique_ptr<BasePersenter> Presenter;
        std::unique_ptr<BaseModel> Model;
        engine::UiPtr<BaseView> View;
        bool IsOpen = false;
    };

    static void Register(std::type_index type, Kind kind);
    static std::optional<std::type_index> FindType(std::string_view className);
    static std::optional<std::type_index> AskType(std::string_view className);   // logs a missing one

    BasePersenter& Show(std::type_index type, engine::Args args);
    void Hide(std::type_index type);
    BasePersenter* FindOpen(std::type_index type) const;
    engine::Completion<> WaitClosed(BasePersenter& presenter);
    Triple& CreateMVP(std::type_index type);
    void ResetWindowLayer(BaseView& win);
    void CheckCacheTime();
    void Destroy(std::type_index type);
    bool IsOnly(std::initializer_list<std::string_view> presenters) const;

    engine::OrderedMap<std::type_index, Triple> _windows;
    engine::Ticker _cacheCheck{1};
};

template <class Presenter>
void UIManager::Register() {
    using View = typename Presenter::ViewType;
    using Model = typename Presenter::ModelType;
    using Parameters = detail::OpenParametersOf<Presenter>;
    static_assert(std::is_same_v<typename View::PresenterType, Presenter>, "the view belongs to another presenter");
    constexpr std::string_view name = engine::NameOf<Presenter>(), view = engine::NameOf<View>();
    static_assert(name.ends_with("Presenter") && view.ends_with("View") &&
                      name.substr(0, name.size() - 9) == view.substr(0, view.size() - 4),
                  "a window's classes differ only in their ending: MailPresenter, MailView");
    Register(typeid(Presenter),
             {std::string(name), []() -> std::unique_ptr<BasePersenter> { return std::make_unique<Presenter>(); },
              []() -> engine::UiPtr<BaseView> { return engine::MakeUi<View>(); },
              []() -> std::unique_ptr<BaseModel> { return std::make_unique<Model>(); }, Parameters::Accepts,
              [](BasePersenter& presenter, const engine::Args& args) {
                  Parameters::Call(static_cast<Presenter&>(presenter), args);
              }});
}

// Short forms of the manager's functions.

template <class T, class... Given>
requires OpensWith<T, Given...> T& ShowWindow(Given&&... given) {
    return ZaveDedi::UIMgr().ShowWindow<T>(std::forward<Given>(given)...);
}

template <class T, class... Given>
requires OpensWith<T, Given...> engine::Completion<> ShowWindowAsync(Given&&... given) {
    return ZaveDedi::UIMgr().ShowWindowAsync<T>(std::forward<Given>(given)...);
}

template <class T>
void HideWindow() {
    ZaveDedi::UIMgr().HideWindow<T>();
}

template <class T>
T* GetWindow() {
    return ZaveDedi::UIMgr().GetWindow<T>();
}

}   // namespace game
