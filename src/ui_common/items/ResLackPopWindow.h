#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class ResLackPopView;
struct ItemsCfg;

// Shows how much of an item is missing and where to get it. PopUpTools::CheckResLackPop opens it.
class ResLackPopPresenter final : public PresenterOf<ResLackPopView> {
public:
    void Open(int itemId, int missing, engine::Callback<void()> onClose);
    void Hide();
    engine::Task<> OnClickSkip(int type);

private:
    engine::Callback<void()> _closeCallback;
};

class ResLackPopView final : public ViewOf<ResLackPopPresenter> {
public:
    void SetUIConfig() override { SetConfig("ResLackPopWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetView(const ItemsCfg& item, int lackNum);

private:
    void RefreshItem(int index, engine::UiObject& row);

    engine::UiComponent* _panel = nullptr;
    engine::List* _list = nullptr;
    std::vector<int> _resPops;   // ways to get it
};

}   // namespace game
