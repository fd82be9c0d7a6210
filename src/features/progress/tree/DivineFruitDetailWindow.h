#pragma once

#include "framework/ui/Window.h"

namespace game {

class DivineFruitDetailView;
struct DivineTree;
struct DivineTreeFruitCfg;

// One fruit beside the slots of its tree: puts it into a slot, takes it out, or leads to refining.
class DivineFruitDetailPresenter final : public PresenterOf<DivineFruitDetailView> {
public:
    enum class Mode { Spare, Attached, ChoosingSlot };

    // With a slot it shows the copy in that slot, otherwise a spare copy.
    void Open(int fruitId, std::optional<int> slot);
    bool TakesNewArgs() const override { return true; }
    void OnClosed() override;

    void OnAttachFruitBtnClick();
    void OnFruitAttachPosClick(int slot);
    void OnUnattachFruitBtnClick();
    void OnRefineBtnClick();

private:
    const DivineTree& Tree() const;
    void SetMode(Mode mode);
    void Attach(int slot);
    void Refuse(std::string_view tip, int slot);

    const DivineTreeFruitCfg* _fruit = nullptr;
    int _attachPos = 0;
    Mode _mode = Mode::Spare;
};

class DivineFruitDetailView final : public ViewOf<DivineFruitDetailPresenter> {
public:
    void SetUIConfig() override { SetConfig("DivineFruitDetailWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void ShowFruit(const DivineTreeFruitCfg& fruit, bool isAttached);
    void ShowSlots(const DivineTree& tree);
    void SetMode(DivineFruitDetailPresenter::Mode mode);
    void FlashSlot(int slot);

private:
    void ShowInfluence(const DivineTreeFruitCfg& fruit);

    engine::UiComponent* _action = nullptr;
};

}   // namespace game
