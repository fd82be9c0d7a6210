#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/Clock.h"
#include "features/level/MainLevelRules.h"
#include "framework/ui/Window.h"

#include <optional>
#include <vector>

namespace game {

class MainLevelView;
struct ArenaRankCfg;

// The city's Battle tab: the player's rank, the chapter with its boss, and the button that starts a battle. The rank
// panel updates itself when the player's trophies change.
class MainLevelPresenter final : public PresenterOf<MainLevelView> {
public:
    // After a battle it gets that battle's type and level, and shows the level's chapter unless it was a new one.
    void Open(std::optional<battle::CombatType> combatType, std::optional<int> levelId, std::optional<bool> isNewLevel);
    void OnUpdate(float) override;

    void SetRank();
    void RefreshBoxRedShow();   // the red dot of the rank road

    void OnChallengeClick();
    void OnRankClick();

    // Nothing in the game calls these yet.

    // Opens a box that is due, and shows what any other one holds.
    void OnBoxClick(const MainLevelBoxStruct& box, const engine::UiObject& button);

private:
    void RefreshCountdown();

    const ArenaRankCfg* _curArenaRankCfg = nullptr;   // the one shown last
    engine::Ticker _second{1};
};

class MainLevelView final : public ViewOf<MainLevelPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("MainLevelWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override;
    void OnClosed() override;

    // `chapters` are the reached ones and the next.
    void SetChpater(std::vector<const MapTitleCfg*> chapters, int curChapter, int shownChapter);
    void SetRank(const ArenaRankCfg& rank, int cups, int bandStart);
    void SetCountdown(int64_t seconds);   // hidden below 1
    void ShowUpEffect();

    // Nothing in the game calls these yet.
    void RefreshLevel(const std::vector<MainLevelNode>& levels, int highLightIndex);
    void UpdateSwitchBtn(int pageIndex);

private:
    void RenderChpaterItem(int index, engine::UiComponent& item);
    void SelectedLvChanged(int index);

    std::vector<const MapTitleCfg*> _cptData;
    int _curChapter = 1;
    int _curSelectedLvIndex = 0;
};

}   // namespace game
