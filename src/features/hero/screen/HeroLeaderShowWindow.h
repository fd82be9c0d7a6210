#pragma once

#include "framework/ui/Window.h"

namespace game {

class HeroLeaderShowView;

// Explains leader cards. Its texts are in the package.
class HeroLeaderShowPresenter final : public PresenterOf<HeroLeaderShowView> {};

class HeroLeaderShowView final : public ViewOf<HeroLeaderShowPresenter> {
public:
    void SetUIConfig() override { SetConfig("HeroLeaderShowWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override { CloseOnClick("Action/btn_close"); }
};

}   // namespace game
