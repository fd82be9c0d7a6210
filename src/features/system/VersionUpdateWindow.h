#pragma once

#include "framework/ui/Window.h"

namespace game {

class VersionUpdateView;

// Sends the player to the store when the server demands an update. The start-up waits for it to close, which only a
// developer can do.
class VersionUpdatePresenter final : public PresenterOf<VersionUpdateView> {
public:
    void OnSureClick();
};

class VersionUpdateView final : public ViewOf<VersionUpdatePresenter> {
public:
    void SetUIConfig() override { SetConfig("VersionUpdateWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game
