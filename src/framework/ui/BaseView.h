#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Completion.h"
#include "engine/core/value/Value.h"
#include "engine/ui/Window.h"
#include "framework/ui/BaseModel.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/UILayer.h"
#include "framework/ui/WindowPackageSource.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The look of a window: it finds the parts of its UI package by name, binds their clicks and fills them. Derive from
// ViewOf, see framework/ui/Window.h.
//
// The content exists from OnCreated on, and is visible from OnOpened on. Parts named "ResBar" and "BottomBar" keep
// clear of the screen's notches by themselves.
class BaseView : public engine::Window, public IUILife {
public:
    BaseView();
    ~BaseView() override;

    // Called once, before anything else: `SetConfig("MailWin", UILayer::PopWin, CacheTime::Once);`
    virtual void SetUIConfig() = 0;

    // The window opens or closes when these end. By default both wait one frame; the first also starts the package's
    // transition "Open", if there is one.
    virtual engine::Task<> DoOpenAnimation();
    virtual engine::Task<> DoCloseAnimation();

    BasePersenter& Presenter() const { return *_presenter; }
    void Close() { _presenter->Close(); }

    // Returns a part by its path, such as "panel/btn_close". A missing part is an error.
    template <class T = engine::UiObject>
    T& Part(std::string_view path) const {
        return Content()->Get<T>(path);
    }

    // True once the window is open and its transition "Open" and any HoldTaps have ended. Test it where an early tap
    // would skip something that the player should see.
    bool IsOpeningFinished() const;

    const std::string& PackageName() const { return _pkgName; }
    UILayer Layer() const { return _layer; }
    CacheTime Cache() const { return _cache; }
    int Index() const { return _index; }   // its layer and its position within it

    // While it opens, it takes the touches of what it is about to cover. So of two buttons that are tapped in the same
    // frame, only the first can open a window.
    engine::UiObject* HitTest(engine::Vector2 point) override;

    // Runs after each closing, and when an open window is destroyed. A new one replaces it.
    engine::Callback<void()> OnCloseCallback;

    // Nothing in the game calls these yet.
    double CreateTime() const { return _createTime; }   // real seconds since the start
    double HideTime() const { return _hideTime; }

protected:
    using IUILife::_life, IUILife::_openLife;

    void SetConfig(std::string_view package, UILayer layer, CacheTime cache, std::string_view component = "Main");

    // Replaces the click handler of a part. It is not called before the window is open or while it closes.
    void BindClick(engine::UiObject& part, engine::Callback<void()> handler);
    void CloseOnClick(std::string_view path);
    // The same, but taps count only once IsOpeningFinished.
    void BindLateClick(engine::UiObject& part, engine::Callback<void()> handler);
    void CloseOnLateClick(std::string_view path);

    // Keeps IsOpeningFinished false for so many real seconds from now.
    void HoldTaps(float seconds);

private:
    friend class UIManager;

    using OpenCall = void (*)(BasePersenter& presenter, const engine::Args& args);

    // For the manager.
    void Connect(BasePersenter& presenter, BaseModel& model, OpenCall open);
    void BeginOpening(engine::Args args);
    void BeginClosing();
    void Destroy();
    void Forget();   // the run ends: no hook is called any more
    void SetWinIndex(int index);
    engine::Completion<> WaitClosed();

    void OnInit() final;
    engine::Task<> ShowAnimation() final;
    engine::Task<> HideAnimation() final;
    void OnShown() final;
    void OnHidden() final;
    void OnFrame(float dt) final;

    template <class Call>
    void CallParts(Call call);
    void FitSafeArea();
    void EndOpening();
    engine::Transition* FindOpenTransition() const;

    std::string _pkgName;
    UILayer _layer = UILayer::PopWin;
    CacheTime _cache = CacheTime::Once;
    std::unique_ptr<WindowPackageSource> _uiSource;
    BasePersenter* _presenter = nullptr;
    BaseModel* _model = nullptr;
    OpenCall _open = nullptr;
    std::vector<engine::Args> _args;   // for the calls of Open that wait for the window
    int _index = 0;
    double _createTime = 0, _hideTime = 0, _tapsHeldUntil = 0;
    bool _isOpen = false;      // from BeginOpening until the OnClosed hooks have run
    bool _isClosing = false;   // from BeginClosing until then
    bool _isDestroyed = false;
    engine::Completion<> _closed;
};

}   // namespace game
