#pragma once

#include "engine/ui/List.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>
#include <vector>

namespace game {

struct ItemsCfg;

// Tells how much of an item is missing and where to get it. PopUpTools::CheckResLackPop opens it.
//
// Arguments: the item's id, the missing number, and std::function<void()> for the moment when the player closes it.
class ResLackPopPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void Hide();
    engine::Task<> OnClickSkip(int type);

private:
    std::function<void()> _closeCallback;
};

class ResLackPopView final : public BaseView {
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
