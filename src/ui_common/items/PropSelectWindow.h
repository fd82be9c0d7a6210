#pragma once

#include "engine/ui/List.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <vector>

namespace game {

// One of the rewards that a pack lets the player choose from.
struct Prop {
    int Id = 0;
    int Num = 0;         // for each pack
    int SelectNum = 0;   // packs that the player has put on it
};

// A pack and what it offers. From the backpack a button leads on to the choice. Arguments: the pack's item id, and
// whether it comes from the backpack.
class PropSelectInfoPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnSubmitBtnClick();

private:
    int _itemId = 0;
};

// Spreads the packs that the player holds over the rewards, and turns them into these. Argument: the pack's item id.
class PropSelectPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;
    void OnPlusBtnClick(int index);
    void OnMinusBtnClick(int index);
    void OnSubmitBtnClick();
    int CalcNeedNum() const;   // packs that are put on a reward

private:
    void RefreshView();

    int _itemId = 0;
    std::vector<Prop> _props;
    bool _isDone = false;   // for this opening
};

class PropSelectInfoView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("PropSelectInfoWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void SetView(int itemId, const std::vector<Prop>& props, bool isFromBag);
};

class PropSelectView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("PropSelectWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void SetView(int itemId, const std::vector<Prop>& props, int chosen, int held);
};

}   // namespace game
