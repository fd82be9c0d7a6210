#pragma once

#include "framework/ui/Window.h"

namespace game {

class SelectAreaView;

// Lets the player choose the area for which he competes in this chess season. It stays open until the server has
// accepted one; if the server fails, there is a way back to the harbour.
class SelectAreaPresenter final : public PresenterOf<SelectAreaView> {
public:
    void Open(int proposedAreaId);
    void Select(int areaId);
    void Confirm() { Spawn(_openLife, SetArean()); }
    void TurnBack();

private:
    engine::Task<> SetArean();

    int _selectedId = 0;
};

class SelectAreaView final : public ViewOf<SelectAreaPresenter> {
public:
    void SetUIConfig() override { SetConfig("SelectAreaWin", UILayer::Active, CacheTime::Once); }
    void OnCreated() override;
    void ShowWayBack();
    void SetSelected(int areaId);
};

}   // namespace game
