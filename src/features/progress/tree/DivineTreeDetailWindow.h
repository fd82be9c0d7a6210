#pragma once

#include "features/progress/tree/DivineTreeManager.h"
#include "framework/ui/Window.h"

namespace game {

class DivineTreeDetailView;

// One divine tree at a time: its slots, its spare fruits, and the skills that both give.
class DivineTreeDetailPresenter final : public PresenterOf<DivineTreeDetailView> {
public:
    // For the fruit windows, when they close.
    static void RefreshIfOpen();

    void Open(int treeIndex);
    void OnClosed() override;

    void RefreshView();
    void TurnPage(int step);
    void OnFruitTabClick();
    void OnClickMixBtn();
    void OnClickFruitItem(int fruitId);
    void OnClickAttachFruitItem(int fruitId, int slot);
    void CancelSelectFruit();   // also closes the fruit's window
    void ClearSelection();

private:
    const DivineTree& Tree() const { return DivineTreeManager::Ins().GetTreeByIdx(_currentTreeIdx); }
    void ClearNewFlags();

    int _currentTreeIdx = 0;
    int _selectedFruitId = 0;   // 0: none
};

class DivineTreeDetailView final : public ViewOf<DivineTreeDetailPresenter> {
public:
    enum class Tab { Fruits, Tree };

    void SetUIConfig() override { SetConfig("DivineTreeDetailWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnOpened() override;

    void SwitchType(Tab tab);
    void ShowTrees(const std::vector<const DivineTree*>& trees, int current);
    void SetTreeName(const DivineTree& tree);
    void ScrollToTree(int index);
    void ShowSlots(const DivineTree& tree);
    void ShowSkills(const DivineTree& tree);
    void ShowFruits(const std::vector<FruitItem>& fruits, int selectedId);
    void ShowRedDots(ERedDotType own, ERedDotType left, ERedDotType right, bool canMix);

    // Nothing in the game calls these yet.
    void SetTreeTabRedDot(ERedDotType type);

private:
    void OnTouch(const engine::UiObject* target);
};

}   // namespace game
