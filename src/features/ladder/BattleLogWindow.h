#pragma once

#include "data/blocks/LevelData.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class BattleLogView;
struct HeroCfg;

// Lists the player's last ladder battles, the newest first.
class BattleLogPresenter final : public PresenterOf<BattleLogView> {
public:
    // For the city's button: shows a tip instead of an empty log.
    static void OpenOrTell();

    void Open();
    void OnHeroClick(int heroId, int level);
};

class BattleLogView final : public ViewOf<BattleLogPresenter> {
public:
    void SetUIConfig() override { SetConfig("BattleLogWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetRecords(std::vector<CombatLog> records, int64_t now);

private:
    void RefreshRecord(const CombatLog& record, engine::UiComponent& item);
    void SetLineUp(engine::List& list, const std::vector<int>& idsAndLevels);
    void SetHeroLab(engine::UiComponent& item, const HeroCfg& hero, int level);

    std::vector<CombatLog> _records;
    int64_t _now = 0;
};

}   // namespace game
