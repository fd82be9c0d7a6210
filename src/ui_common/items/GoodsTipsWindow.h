#pragma once

#include "engine/core/Callback.h"
#include "framework/define/ItemsStruct.h"
#include "framework/ui/Window.h"

namespace game {

class GoodsTipsView;

// Sells some of an item for gold.
class GoodsTipsPresenter final : public PresenterOf<GoodsTipsView> {
public:
    // Opens where the player has tapped.
    void Open(const ItemsStruct& items, engine::Callback<void()> onSold);
    void OnClosed() override { _callback = nullptr; }
    void OnCountChanged(int change);
    void Sell();

private:
    const ItemsCfg* _cfg = nullptr;
    int _held = 0, _curCount = 0;
    engine::Callback<void()> _callback;
};

class GoodsTipsView final : public ViewOf<GoodsTipsPresenter> {
public:
    void SetUIConfig() override { SetConfig("GoodTipsWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override { _body->SetVisible(false); }

    void RefreshView(const ItemsCfg& item);
    void SetNumbers(int count, int price, bool canTakeLess, bool canTakeMore);

private:
    engine::UiComponent* _body = nullptr;
};

}   // namespace game
