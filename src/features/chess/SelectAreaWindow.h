#pragma once

#include "framework/ui/Window.h"

namespace game {

class SelectAreaView;

// Asks for the area that the player sails for in this chess season. It closes only once the server has accepted one.
class SelectAreaPresenter final : public PresenterOf<SelectAreaView> {
public:
    void Open(int proposedAreaId);
    void Select(int areaId);
    void Confirm() { Spawn(_openLife, SetArean()); }

private:
    engine::Task<> SetArean();

    int _selectedId = 0;
};

class SelectAreaView final : public ViewOf<SelectAreaPresenter> {
public:
    void SetUIConfig() override { SetConfig("SelectAreaWin", UILayer::Active, CacheTime::Once); }
    void OnCreated() override { OnClick("ActMain/btn_sure", &SelectAreaPresenter::Confirm); }
    void SetSelected(int areaId);
};

}   // namespace game
