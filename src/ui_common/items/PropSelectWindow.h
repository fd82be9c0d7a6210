#pragma once

#include "framework/ui/Window.h"

#include <vector>

namespace game {

class PropSelectInfoView;
class PropSelectView;

// One of the rewards that a pack lets the player choose from.
struct Prop {
    int Id = 0;
    int Num = 0;         // for each pack
    int SelectNum = 0;   // packs that the player has put on it
};

// Shows a pack and its rewards. If it was opened from the backpack, a button leads to the choice.
class PropSelectInfoPresenter final : public PresenterOf<PropSelectInfoView> {
public:
    void Open(int itemId, std::optional<bool> isFromBag);
    void OnSubmitBtnClick();

private:
    int _itemId = 0;
};

// Spreads the packs that the player holds over the rewards, and turns them into these.
class PropSelectPresenter final : public PresenterOf<PropSelectView> {
public:
    void Open(int itemId);
    void OnPlusBtnClick(int index);
    void OnMinusBtnClick(int index);
    void OnSubmitBtnClick();
    int CalcNeedNum() const;   // packs that are put on a reward

private:
    void RefreshView();

    int _itemId = 0;
    std::vector<Prop> _props;
};

class PropSelectInfoView final : public ViewOf<PropSelectInfoPresenter> {
public:
    void SetUIConfig() override { SetConfig("PropSelectInfoWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void SetView(int itemId, const std::vector<Prop>& props, bool isFromBag);
};

class PropSelectView final : public ViewOf<PropSelectPresenter> {
public:
    void SetUIConfig() override { SetConfig("PropSelectWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void SetView(int itemId, const std::vector<Prop>& props, int chosen, int held);
};

}   // namespace game
