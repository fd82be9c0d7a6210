#pragma once

#include "framework/ui/BasePersenter.h"

namespace game {

// What a window knows. Most need none of their own.
class BaseModel : public IUILife {
public:
    template <class T = BasePersenter>
    T& Presenter() const {
        return static_cast<T&>(*_presenter);
    }

private:
    friend class BaseView;

    BasePersenter* _presenter = nullptr;
};

}   // namespace game
