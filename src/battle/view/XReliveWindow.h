#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

namespace game::battle {

class XReliveView;

// Offers a way back into a lost fight, for a video or for diamonds. Closing it gives the fight up.
class XRelivePresenter final : public PresenterOf<XReliveView> {
public:
    void Open(engine::Callback<void()> onRelive, engine::Callback<void()> onRefused);

    void Ad();   // free while the battle has no adverts
    void Dimond();
    void Relive();
    void Hide();

private:
    engine::Callback<void()> _reliveCallBack, _closeCallBack;
};

class XReliveView final : public ViewOf<XRelivePresenter> {
public:
    void SetUIConfig() override { SetConfig("X_ReliveWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    // The tutorial calls these by name.
    engine::UiObject* GetGuideSure() const { return &Part("ActMain/btn_guideFree"); }
    void OnGuideSureClick() { Part("ActMain/btn_diamond").FireClick(); }
};

}   // namespace game::battle
