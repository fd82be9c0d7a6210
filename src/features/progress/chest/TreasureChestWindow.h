#pragma once

#include "framework/ui/Window.h"

namespace game {

class TreasureChestView;

// The four chest slots on the Battle tab. It opens finished chests while it is shown.
class TreasureChestPresenter final : public PresenterOf<TreasureChestView> {
public:
    void OnOpened() override { OnTick(); }
    void OnUpdate(float) override;

    void RefreshView();
    void OnChestItemClick(int slot);

private:
    void OnTick();

    int64_t _shownSecond = 0;
};

class TreasureChestView final : public ViewOf<TreasureChestPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("TreasureChestWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void ShowSlots();
    engine::UiComponent& Slot(int slot) const;

private:
    void FillSlot(int slot, engine::UiComponent& item);

    engine::List* _slots = nullptr;
};

}   // namespace game
