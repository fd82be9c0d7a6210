#pragma once

#include "engine/app/Host.h"
#include "engine/core/Clock.h"
#include "engine/core/Completion.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/TypeName.h"
#include "framework/ui/BaseModel.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

// How to add a window, say for mails:
//   1. content/ui/MailWin/MailWin.xml: what lies where. content/ui/README.md shows how, and how to look at it.
//   2. MailWindow.h/.cpp in the feature's folder:
//          class MailPresenter : public BasePersenter { … };                         what it does
//          class MailView : public BaseView {                                        what it looks like
//              void SetUIConfig() override { SetConfig("MailWin", UILayer::PopWin, CacheTime::Once); }
//              void OnCreated() override;                                            finds its parts, binds clicks
//          };
//   3. UIManager::Register<MailPresenter, MailView>() in the feature's Register function.
//   4. ZaveDedi::UIMgr().ShowWindow<MailPresenter>({mailId}); tools/shot MailPresenter out.png makes its picture, with
//      the arguments and the player's data that its sample gives: tools/windows/WindowSamples.h.
namespace game {

// Travels with ZKLiteEventConfig::OpenWindow and CloseWindow.
struct UIEventMsg {
    BasePersenter* Presenter;
    engine::Args Args;
};

// Owns the windows. There is at most one of each presenter class; it is open, or hidden and kept for the next opening.
class UIManager : public engine::Module {
public:
    ~UIManager() override;

    // A window needs it once, before its first opening. A model is rarely needed.
    template <class Presenter, class View, class Model = BaseModel>
    static void Register();
    static bool HasWindow(std::string_view className);   // "Mail": whether there is a MailPresenter
    static std::vector<std::string> WindowNames();       // "Mail" and all others, in the order of their registration

    // Opens it, on top of its layer. The content is there when the call returns, the OnOpened hooks come later. One
    // that is open already gets the new arguments and is raised, no hook but OnNewArgs runs.
    template <class T>
    T& ShowWindow(engine::Args args = {}, std::function<void()> callback = {}) {
        return static_cast<T&>(Show(typeid(T), std::move(args), callback));
    }
    // `co_await ….ShowWindowAsync<T>()` waits until it has closed or was destroyed.
    template <class T>
    engine::Completion<> ShowWindowAsync(engine::Args args = {}, std::function<void()> callback = {}) {
        return WaitClosed(ShowWindow<T>(std::move(args), std::move(callback)));
    }
    // "Mail" opens MailPresenter. None, and a log line, when there is no such class.
    BasePersenter* ShowWindowWithName(std::string_view className, engine::Args args = {},
                                      std::function<void()> callback = {});

    engine::Completion<> ShowWindowAsyncWithName(std::string_view className, engine::Args args = {});

    // Nothing happens when it is not open. By type as a value it also sends CloseWindow.
    template <class T>
    void HideWindow() {
        Hide(typeid(T));
    }
    void HideWindow(std::type_index presenterType);

    // Open ones only.
    template <class T>
    T* GetWindow() const {
        return static_cast<T*>(FindOpen(typeid(T)));
    }
    BasePersenter* GetWindowWithName(std::string_view className) const;
    std::vector<BasePersenter*> GetOpenWindows() const;

    // Nothing but the city itself, or the battle itself, is open.
    bool IsOnlyCityView() const;
    bool IsOnlyXMainView() const;

    void RefreshScreen();   // fits all windows to the screen
    void CleanAll();        // destroys all windows and lets go of all packages

    void OnCreate(const std::any& parameter) override;
    void OnUpdate() override;

private:
    struct Kind {
        std::string Name;
        std::unique_ptr<BasePersenter> (*MakePresenter)();
        engine::UiPtr<BaseView> (*MakeView)();
        std::unique_ptr<BaseModel> (*MakeModel)();
    };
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

    BasePersenter& Show(std::type_index type, engine::Args args, const std::function<void()>& callback);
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

template <class Presenter, class View, class Model>
void UIManager::Register() {
    constexpr std::string_view name = engine::NameOf<Presenter>(), view = engine::NameOf<View>();
    static_assert(name.ends_with("Presenter") && view.ends_with("View") &&
                      name.substr(0, name.size() - 9) == view.substr(0, view.size() - 4),
                  "a window's classes differ only in their ending: MailPresenter, MailView");
    Register(typeid(Presenter),
             {std::string(name), []() -> std::unique_ptr<BasePersenter> { return std::make_unique<Presenter>(); },
              []() -> engine::UiPtr<BaseView> { return engine::MakeUi<View>(); },
              []() -> std::unique_ptr<BaseModel> { return std::make_unique<Model>(); }});
}

}   // namespace game
