#pragma once

#include "engine/core/task/Life.h"

namespace game {

// The life cycle of a window. Each hook is called on the presenter, the model and the view, in this order; OnDestroy
// goes the other way. An exception in a hook is logged and ends only that hook.
class IUILife {
public:
    virtual ~IUILife() = default;

    virtual void OnCreated() {}              // once, when the content has been built
    virtual void OnOpened() {}               // at each opening, after its animation and the presenter's Open
    virtual void OnUpdate(float /*dt*/) {}   // each frame on the screen, also before OnOpened
    virtual void OnClosed() {}               // at each closing, after its animation
    virtual void OnDestroy() {}

protected:
    // Own tasks and subscriptions until the window is destroyed, or until it closes.
    engine::Life _life, _openLife;

private:
    friend class BaseView;
};

}   // namespace game
