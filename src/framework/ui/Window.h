#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/BaseModel.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <string_view>
#include <type_traits>

// The base classes of a window. CONTRIBUTING.md has the whole recipe.
//
//     class MailView;
//
//     class MailPresenter final : public PresenterOf<MailView> {
//     public:
//         void Open(int mailId, std::optional<bool> isNew);   // ShowWindow<MailPresenter>(7)
//         void Claim();
//     };
//
//     class MailView final : public ViewOf<MailPresenter> {
//     public:
//         void SetUIConfig() override { SetConfig("MailWin", UILayer::PopWin, CacheTime::Once); }
//         void OnCreated() override {
//             CloseOnClick("panel/btn_close");
//             OnClick("panel/btn_get", &MailPresenter::Claim);
//         }
//     };
namespace engine {
class Button;
class List;
class Loader;
}   // namespace engine

namespace game {

template <class ViewClass, class ModelClass = BaseModel>
class PresenterOf : public BasePersenter {
public:
    using ViewType = ViewClass;
    using ModelType = ModelClass;

    ViewClass& View() const { return static_cast<ViewClass&>(BasePersenter::View()); }
    ModelClass& Model() const { return static_cast<ModelClass&>(BasePersenter::Model()); }

    // Hide this with your own Open to give the window parameters. It is called at each opening, just before the
    // OnOpened hooks. Callers may leave out trailing parameters that can be null: optionals, pointers and functions.
    void Open() {}
};

template <class PresenterClass>
class ViewOf : public BaseView {
public:
    using PresenterType = PresenterClass;

    PresenterClass& Presenter() const { return static_cast<PresenterClass&>(BaseView::Presenter()); }

protected:
    // Binds the click of a part, given by its path or as an object, to a lambda, or to a function of the presenter and
    // its arguments. It replaces the previous handler, and is not called while the window closes.
    template <class Handler, class... Arguments>
    void OnClick(engine::UiObject& part, Handler handler, Arguments... arguments) {
        BindClick(part, CallOf(std::move(handler), arguments...));
    }
    template <class Handler, class... Arguments>
    void OnClick(std::string_view path, Handler handler, Arguments... arguments) {
        OnClick(Part(path), std::move(handler), std::move(arguments)...);
    }

    // The same, but taps count only once IsOpeningFinished. Use it where an early tap would skip something.
    template <class Handler, class... Arguments>
    void OnLateClick(engine::UiObject& part, Handler handler, Arguments... arguments) {
        BindLateClick(part, CallOf(std::move(handler), arguments...));
    }
    template <class Handler, class... Arguments>
    void OnLateClick(std::string_view path, Handler handler, Arguments... arguments) {
        OnLateClick(Part(path), std::move(handler), std::move(arguments)...);
    }

private:
    template <class Handler, class... Arguments>
    engine::Callback<void()> CallOf(Handler handler, Arguments... arguments) {
        if constexpr (std::is_member_function_pointer_v<Handler>)
            return [=, this] { (Presenter().*handler)(arguments...); };
        else
            return engine::Callback<void()>(std::move(handler), arguments...);
    }
};

}   // namespace game
