#pragma once

#include "engine/core/Ref.h"
#include "framework/ui/IUILife.h"

namespace game {

class BaseModel;
class BaseView;

// What a window does: it answers the player's taps and tells the view what to show.
class BasePersenter : public engine::Referable, public IUILife {
public:
    template <class T = BaseView>
    T& View() const {
        return static_cast<T&>(*_view);
    }
    template <class T = BaseModel>
    T& Model() const {
        return static_cast<T&>(*_model);
    }

    // Open, with its content shown and all OnOpened hooks done.
    bool GetIsLoadDone() const { return _isLoadDone; }

    // Opened anew while it is open. A window that shows the new arguments at once does so here.
    virtual void OnNewArgs(const engine::Args& /*args*/) {}

private:
    friend class BaseView;

    BaseView* _view = nullptr;
    BaseModel* _model = nullptr;
    bool _isLoadDone = false;
};

}   // namespace game
