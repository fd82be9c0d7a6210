#pragma once

#include "framework/ui/Window.h"

namespace game {

class DivineFruitRefineView;
struct DivineTreeFruitCfg;

// Replaces a fruit with a random other one of its tree and quality. The new one can then be refined again.
class DivineFruitRefinePresenter final : public PresenterOf<DivineFruitRefineView> {
public:
    void Open(int fruitId);
    void OnClosed() override;
    void OnClickSureBtn();

private:
    const DivineTreeFruitCfg* _fruit = nullptr;
};

class DivineFruitRefineView final : public ViewOf<DivineFruitRefinePresenter> {
public:
    void SetUIConfig() override { SetConfig("DivineFruitRefineWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void ShowFruit(const DivineTreeFruitCfg& fruit);
    void Celebrate();

private:
    void ShowPrice(const DivineTreeFruitCfg& fruit);

    engine::UiComponent* _main = nullptr;
};

}   // namespace game
