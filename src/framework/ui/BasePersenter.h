#pragma once

#include "engine/core/Ref.h"
#include "framework/ui/IUILife.h"

namespace game {

class BaseModel;
class BaseView;

// The logic of a window: it handles the player's taps and tells the view what to show. Derive from PresenterOf, see
// framework/ui/Window.h.
class BasePersenter : public engine::Referable, public IUILife {
public:
    BaseView& View() const { return *_view; }
    BaseModel& Model() const { return *_model; }

    // Closes the window. From then on it takes no taps, so a second tap can't pay or charge again.
    void Close();

    // Returns true while the window is open, from the end of its OnOpened hooks.
    bool GetIsLoadDone() const { return _isLoadDone; }

    // Whether Open is called for each opening, also while the window is open. Otherwise only for the last one before
    // the window appears.
    virtual bool TakesNewArgs() const { return false; }

private:
    friend class BaseView;

    BaseView* _view = nullptr;
    BaseModel* _model = nullptr;
    bool _isLoadDone = false;
};

}   // namespace game
