#pragma once

#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>
#include <vector>

namespace game {

class PastWarsView;
struct FightPastChallengeCfg;

// Lists the open chapters of past wars with their stages. The player sees the next stage and claims the rewards of
// passed ones.
class PastWarsPresenter final : public PresenterOf<PastWarsView> {
public:
    // With an argument the list starts at the chapter selected last, otherwise at one with something to do.
    void Open(std::optional<bool> isFromHub);
    void OnStageClick(int chapterId, int stage);
};

class PastWarsView final : public ViewOf<PastWarsPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("PastWarsWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;

    // `nextLockLv` belongs to the closed chapter that opens first, if there is one.
    void SetChapters(std::vector<const FightPastChallengeCfg*> open, std::optional<int> nextLockLv, int firstRow);
    void RefreshRows();
    void ShowStage(const FightPastChallengeCfg& chapter, int stage);
    engine::UiComponent* StageItem(int row, int stage) const;   // null while the row is out of view

private:
    void UpdateWarListItem(int index, engine::UiComponent& row);

    std::optional<ResourcesBar> _resBar;
    std::vector<const FightPastChallengeCfg*> _chapters;
    std::optional<int> _nextLockLv;
};

}   // namespace game
