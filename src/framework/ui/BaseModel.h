#pragma once

#include "framework/ui/BasePersenter.h"

namespace game {

// The data of a window. Most windows need no model of their own.
class BaseModel : public IUILife {
public:
    BasePersenter& Presenter() const { return *_presenter; }

private:
    friend class BaseView;

    BasePersenter* _presenter = nullptr;
};

}   // namespace game
