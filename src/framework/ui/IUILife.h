#pragma once

#include "engine/core/Life.h"
#include "engine/core/Value.h"

namespace game {

// What the presenter, the model and the view of a window are told, in this order, but OnDestroy, which reaches the view
// first. An error in a hook is logged and ends only that hook.
class IUILife {
public:
    virtual ~IUILife() = default;

    virtual void OnCreated() {}                              // once, when the content is there
    virtual void OnOpened(const engine::Args& /*args*/) {}   // at each opening, after its animation
    virtual void OnUpdate(float /*dt*/) {}                   // each frame on the screen, also before OnOpened
    virtual void OnClosed() {}                               // at each closing, after its animation
    virtual void OnDestroy() {}

protected:
    // What is started or subscribed ends with the window, or already when it closes.
    engine::Life _life, _openLife;

private:
    friend class BaseView;
};

}   // namespace game
