#pragma once

#include "features/progress/tech/TechLadder.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

namespace game {

class TechnologyView;

// The technologies, shown as a mast with one sail for each player level.
class TechnologyPresenter final : public PresenterOf<TechnologyView> {
public:
    void OnOpened() override;
    void OnClosed() override;

    void RefreshView();
    void OnTechClick(int techId, engine::Vector2 position);
};

class TechnologyView final : public ViewOf<TechnologyPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("TechnologyWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override { PlaceMask(); }

    void SetTechList(std::vector<TechSet> rows, int playerLevel);
    void ScrollToProgress();
    void Celebrate(int techId);
    engine::UiObject* FindButton(int techId) const;   // null while its row is out of view

private:
    void FillRow(int index, engine::UiComponent& item);
    void FillButton(engine::UiComponent& button, const TechItem& tech);
    void PlaceMask();
    engine::UiObject* GuideButton(int fromEnd, std::string_view name) const;

    engine::List* _list = nullptr;
    std::optional<ResourcesBar> _resBar;
    std::vector<TechSet> _rows;   // the top row first
    // These count from the bottom.
    int _reachedRows = 0;
    int _lastNormal = -1;       // the highest normal technology that is unlocked
    int _lastSpecialRow = -1;   // the highest row whose special technology is unlocked
};

}   // namespace game
