#pragma once

#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>
#include <vector>

namespace game {

class PvPView;
struct PvPRankCfg;
struct PvPSeasonCfg;

// The arena's screen: season, rank, attempts and rank boxes. Opening it settles a season that is over, and it closes
// when the season that it shows ends.
class PvPPresenter final : public PresenterOf<PvPView> {
public:
    void Open();
    void OnUpdate(float) override;
    void OnClosed() override;

    void EnterChallenge();
    void OnClickBuyTimes();
    void BoxClick(int rankLevel, const engine::UiObject& box);

private:
    void RefreshView();
    void RefreshBoxList();

    const PvPSeasonCfg* _season = nullptr;   // the running one, or else the next; null after the last
    bool _currentSeasonEnd = false;          // no season is running
    int64_t _shownSecond = 0;
};

class PvPView final : public ViewOf<PvPPresenter> {
public:
    void SetUIConfig() override { SetConfig("PvPWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnOpened() override { HideBuyTimeCom(); }
    void OnUpdate(float) override;

    void RefreshSeasonTime(std::string_view time);
    void SetSeason(std::string_view name, bool seasonEnd, int remainTimes);
    void SetRank(const PvPRankCfg& rank, int trophiesInRank);
    void RefreshBoxList(std::vector<const PvPRankCfg*> boxes, int firstShown);
    void OpenBuyTimeCom(int needDiamond, bool isAffordable);
    engine::UiComponent& BoxTip() const { return Part<engine::UiComponent>("comp_box_reward"); }

private:
    void RenderBox(const PvPRankCfg& rank, engine::UiComponent& box);
    void HideBuyTimeCom();

    std::vector<const PvPRankCfg*> _boxData;
    bool _isBuyComShow = false;   // the purchase panel has finished opening
    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
