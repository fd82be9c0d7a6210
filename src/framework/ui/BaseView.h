#pragma once

#include "engine/ui/Window.h"
#include "framework/ui/BaseModel.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/UILayer.h"
#include "framework/ui/WindowPackageSource.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace game {

// What a window looks like: finds the parts of its package by name, binds their clicks to the presenter and fills them.
//
// The content is there from OnCreated on, and seen from OnOpened on. Parts named "ResBar" and "BottomBar" keep clear of
// the screen's notches by themselves.
class BaseView : public engine::Window, public IUILife {
public:
    BaseView() = default;
    ~BaseView() override;

    // Called once, before anything else: `SetConfig("MailWin", UILayer::PopWin, CacheTime::Once);`
    virtual void SetUIConfig() = 0;

    // The window opens or closes when they are over. Both wait one frame; the first starts the package's transition
    // "Open", if it has one.
    virtual engine::Task<> DoOpenAnimation();
    virtual engine::Task<> DoCloseAnimation();

    template <class T = BasePersenter>
    T& Presenter() const {
        return static_cast<T&>(*_presenter);
    }

    const std::string& PackageName() const { return _pkgName; }
    UILayer Layer() const { return _layer; }
    CacheTime Cache() const { return _cache; }
    int Index() const { return _index; }                // its layer and its place in there
    double CreateTime() const { return _createTime; }   // real seconds since the start
    double HideTime() const { return _hideTime; }

    // Runs after each closing, and when an open window is destroyed. A new one replaces it.
    std::function<void()> OnCloseCallback;

protected:
    using IUILife::_life, IUILife::_openLife;

    void SetConfig(std::string_view package, UILayer layer, CacheTime cache, std::string_view component = "Main");

private:
    friend class UIManager;

    // For the manager.
    void Connect(BasePersenter& presenter, BaseModel& model);
    void Open(engine::Args args);
    void Close();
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

    std::string _pkgName;
    UILayer _layer = UILayer::PopWin;
    CacheTime _cache = CacheTime::Once;
    std::unique_ptr<WindowPackageSource> _uiSource;
    BasePersenter* _presenter = nullptr;
    BaseModel* _model = nullptr;
    engine::Args _args;   // of the present opening
    int _index = 0;
    double _createTime = 0, _hideTime = 0;
    bool _isOpen = false;      // from Open on until the closed hooks have run
    bool _isClosing = false;   // from Close on until then
    engine::Completion<> _closed;
};

}   // namespace game
