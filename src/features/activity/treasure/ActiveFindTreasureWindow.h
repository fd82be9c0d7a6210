#pragma once

#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "features/activity/treasure/TreasureStageStrip.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>
#include <vector>

namespace game {

class ActiveFindTreasureView;

// The treasure hunt: its grid, its stage rewards and the two draw buttons. A tap grants the prizes of all draws at
// once. The window then shows the draws on copies of the grid.
class ActiveFindTreasurePresenter final : public PresenterOf<ActiveFindTreasureView> {
public:
    void OnOpened() override;
    void OnUpdate(float dt) override;
    void OnClosed() override;

    void OnStartBtnClick(FindTreasureDrawNum times);
    void OnStageRewardClick(int index, int rewardId);
    void OnSkipBtnClick();

    static bool IsSkip();
    bool IsDrawing() const { return _isDrawing; }

private:
    engine::Task<> ShowDraws(std::vector<TreasureDraw> draws, FindTreasureDrawNum times);
    void SetDrawing(bool isDrawing);
    void RefreshRes();
    void RefreshRoundReward();
    void RefreshRewardProgressView();

    engine::OrderedMap<int, TreasureGrid> _allRoundData;   // the loops shown since the window opened, by number
    int _curLoop = 0;                                      // the one that is shown
    bool _isDrawing = false;
};

class ActiveFindTreasureView final : public ViewOf<ActiveFindTreasurePresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;
    void OnUpdate(float dt) override;

    void SetView(std::string_view titleKey, std::string_view desKey);
    void SetPrices(const ItemsStruct& once, const ItemsStruct& ten);
    void SetSkipBtn(bool isSkip);
    void SetMask(bool isShown);
    void HideSelectCom();
    TreasureStageStrip& Stages() { return *_stages; }

    void SetRoundData(engine::OrderedMap<int, TreasureGrid> roundData);   // and selects the last of them
    bool IsTurningPage() const;
    // Moves the highlight once through all remaining cells of the row, and then on to the drawn one.
    engine::Task<> StartAnim(int row, int index, FindTreasureDrawNum times);

private:
    void SetPrice(std::string_view button, const ItemsStruct& price);
    void RefreshRoundList(int index, engine::UiComponent& item);
    void RefreshWaveList(const std::vector<Block>& cells, bool isHighest, bool isActive, engine::UiComponent& item);
    void RefreshCell(const Block& block, bool isHighest, engine::UiComponent& cell);
    engine::UiComponent& CellAt(int row, int index);
    void Highlight(engine::UiComponent& cell, float alpha);

    std::optional<ResourcesBar> _resBar;
    std::optional<TreasureStageStrip> _stages;
    engine::OrderedMap<int, TreasureGrid> _roundData;
};

}   // namespace game
