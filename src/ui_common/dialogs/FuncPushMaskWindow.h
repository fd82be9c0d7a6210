#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

namespace game {

// Lies over the city while pop-ups come one after the other, so that no tap slips through between two of them.
class FuncPushMaskPresenter final : public BasePersenter {};

class FuncPushMaskView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("FuncPushMaskWin", UILayer::FuncPushMask, CacheTime::Once); }
};

}   // namespace game
