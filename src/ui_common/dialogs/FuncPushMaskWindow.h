#pragma once

#include "framework/ui/Window.h"

namespace game {

class FuncPushMaskView;

// Covers the city while pop-ups are shown one after the other, so that no tap reaches it between two of them.
class FuncPushMaskPresenter final : public PresenterOf<FuncPushMaskView> {};

class FuncPushMaskView final : public ViewOf<FuncPushMaskPresenter> {
public:
    void SetUIConfig() override { SetConfig("FuncPushMaskWin", UILayer::FuncPushMask, CacheTime::Once); }
};

}   // namespace game
