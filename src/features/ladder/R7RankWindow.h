#pragma once

#include "features/ladder/R7RankTools.h"
#include "framework/ui/Window.h"

#include <string_view>
#include <vector>

namespace game {

class R7RankView;

// The rank road: a sea chart with one island for each big rank. The player claims the ranks' rewards here, and sees the
// heroes and season rewards of higher ranks.
class R7RankPresenter final : public PresenterOf<R7RankView> {
public:
    void Open() { RefreshViewNew(true); }
    void OnUpdate(float) override;
    void OnClosed() override;

    void RefreshView();   // only the trophy count
    void RefreshViewNew(bool isFirst);
    void OnRankItemClickNew(int configID);
    void PreviewConfirmClick();

private:
    int64_t _countdownSecond = -1;   // the clock's second at the countdown's last update
};

class R7RankView final : public ViewOf<R7RankPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("R7RankWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnClosed() override { HidePanels(); }

    // `items` has the lowest rank first. `isFirst` scrolls to the player's boat.
    void SetData(const std::vector<RankItem>& items, int cups, int firstSeasonRankId, bool isFirst);
    void SetRes(int cups);
    void SetCountdown(int64_t seconds);
    void SetPreview(std::vector<PreviewInfo> infos, int shownIndex);   // the highest rank first

private:
    using Group = std::vector<RankItem>;   // the ranks of one big rank, the highest first

    engine::List& Road() const;
    engine::UiComponent& Entry(int index) const;
    engine::UiComponent* EntryBar() const;   // null without a season rank

    void BindSeasonBar(engine::UiComponent& bar);
    void ShowPanel(std::string_view panel, std::string_view transition);
    void HidePanels();

    void UpdateRankListNew(int index, engine::UiComponent& entry);
    void SetIsland(engine::UiComponent& label, const RankItem& rank);
    void SetLab(engine::UiComponent& label, const RankItem& rank);
    void SetProgress(engine::UiComponent& label, const RankItem& rank);
    bool IsBeyondRoad() const;
    float RoadMargin() const;
    void UpdatePreviewList(const PreviewInfo& info, engine::UiComponent& item);
    void ScrollToCentre(const engine::UiObject& part);
    void OnRankListScroll();

    std::vector<Group> _groups;   // the highest first
    std::vector<PreviewInfo> _previewInfos;
    int _cupNum = 0;
    int _startIndex = -1;   // of the entry with the season bar
    engine::Ref<engine::UiObject> _boat;
};

}   // namespace game
