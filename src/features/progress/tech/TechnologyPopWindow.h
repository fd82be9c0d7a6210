#pragma once

#include "engine/core/Callback.h"
#include "features/progress/tech/TechLadder.h"
#include "framework/ui/Window.h"

namespace game {

class TechnologyPopView;

// Explains one technology above its button, and sells it.
class TechnologyPopPresenter final : public PresenterOf<TechnologyPopView> {
public:
    // `position` is the middle of the button's upper edge, in units of the root.
    void Open(int techId, engine::Vector2 position, engine::Callback<void()> onUnlocked);
    void OnUnlockBtnClick();

private:
    const TechnologyCfg* _tech = nullptr;
    engine::Callback<void()> _onUnlocked;
};

class TechnologyPopView final : public ViewOf<TechnologyPopPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("TechnologyPopWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetPage(const TechnologyCfg& tech, TechObstacle obstacle);
    void PlaceAbove(engine::Vector2 position, float gap);
};

}   // namespace game
