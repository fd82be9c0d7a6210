#pragma once

#include "framework/ui/Window.h"

namespace game {

class KitTestSuiteView;

// Stands in for the ad network's test screen: a developer chooses how the next rewarded videos will go.
class KitTestSuitePresenter final : public PresenterOf<KitTestSuiteView> {};

class KitTestSuiteView final : public ViewOf<KitTestSuitePresenter> {
public:
    void SetUIConfig() override { SetConfig("KitTestSuiteWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game
