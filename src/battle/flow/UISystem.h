#pragma once

#include "battle/flow/MainBattleSystem.h"
#include "engine/math/Vector.h"

#include <array>
#include <vector>

namespace game::battle {

// Works out what the HUD shows where that takes more than passing a value on: the waves' bars and counters, the price
// of the next captain level, the boss notice. For the rest, call the battle's Display() directly.
class UISystem final : public MainBattleSystem {
public:
    void OnBeginBattle() override;
    void OnBeginWave(ECamp camp) override;
    void OnEndWave(ECamp camp) override;
    void OnUpdate() override;

    void UpdateUpLvCost();

    // In all of these `camp` is the one that sends the monsters. `thresholds` are running totals by quality.
    void SetMonsterCount(ECamp camp, const std::vector<int>& thresholds);
    void MonsterFlyToUIAnim(engine::Vector3 from, int quality, const std::vector<int>& thresholds);
    void UpdateTotalHP(ECamp camp, int hp);   // adds to what a full bar stands for
    // What is left of the camp's wave has changed. Its counters and its bar are redrawn once a frame.
    void UpdateMonsterHP(ECamp camp) { BarOf(camp).IsStale = true; }
    void OnBreakthrough(ECamp camp) { BarOf(camp).IsFrozen = true; }   // the bar stays as it is for this turn
    // The panel rises once both bosses are there.
    void ShowBoss(ECamp camp, int hp);

    void ShowBossNotice();        // of the next boss turn; hides the last notice if there is none
    void ShowBossNoticeAgain();   // at the end of a boss turn, after its banner
    void ShowRandomBox();         // shows the coming wave's number and clears the board

private:
    struct WaveBar {
        int TotalHP = 0;
        bool IsStale = false;
        bool IsFrozen = false;
        bool HasBoss = false;   // in this turn
    };

    WaveBar& BarOf(ECamp camp) { return _bars[camp == ECamp::Player ? 0 : 1]; }
    void DrawBar(ECamp camp);

    std::array<WaveBar, 2> _bars;
};

}   // namespace game::battle
