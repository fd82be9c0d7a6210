#pragma once

#include "framework/ui/Window.h"

namespace game {

class SelectAreaView;

// Lets the player choose the area for which he competes in this chess season. It can't be closed until the server has
// accepted one.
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
