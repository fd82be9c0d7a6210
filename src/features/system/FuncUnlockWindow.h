#pragma once

#include "engine/math/Vector.h"
#include "framework/ui/Window.h"

#include <optional>
#include <string>

namespace game {

class FuncUnlockView;
struct SystemUnlockCfg;

// Announces a feature that has just opened. On a tap its icon flies to where the feature's button will be.
class FuncUnlockPresenter final : public PresenterOf<FuncUnlockView> {
public:
    void Open(const std::string& feature);   // its name in PlayerSystemUnlock
    void OnMaskClick();

private:
    std::optional<engine::Vector2> FindTarget() const;

    const SystemUnlockCfg* _curCfg = nullptr;
};

class FuncUnlockView final : public ViewOf<FuncUnlockPresenter> {
public:
    void SetUIConfig() override { SetConfig("FuncUnlockWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnOpened() override;

    void SetView(const SystemUnlockCfg& row);
    engine::Vector2 IconSize() const;
    // Flies the icon's upper left corner to a point of the UI's root, and closes the window.
    engine::Task<> AnimShow(engine::Vector2 target);
};

}   // namespace game
