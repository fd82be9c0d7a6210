#pragma once

#include "data/hero/HeroData.h"
#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <memory>

namespace game {

class HeroSkillResetView;

// Gives a captain all his skill points back. His first resets are free, the others cost diamonds.
class HeroSkillResetPresenter final : public PresenterOf<HeroSkillResetView> {
public:
    // The callback's argument is whether the skills were reset.
    void Open(std::shared_ptr<HeroData> captain, engine::Callback<void(bool)> callback);
    void OnConfirmBtnClick();
    void OnCloseBtnClick() { Finish(false); }

private:
    int GetFreeResets() const;   // that are left
    void Finish(bool wasReset);

    std::shared_ptr<HeroData> _heroData;
    engine::Callback<void(bool)> _callback;
};

class HeroSkillResetView final : public ViewOf<HeroSkillResetPresenter> {
public:
    void SetUIConfig() override { SetConfig("HeroSkillResetWin", UILayer::LoadingWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(int freeResets, int skillPoints, int price, bool canPay);
};

}   // namespace game
