#pragma once

#include "framework/ui/Window.h"

#include <optional>

namespace game {

class XWaveSettlementView;

// The score between two waves of an arena battle: trophies won and lives left. Unused, because the arena has no battle.
class XWaveSettlementPresenter final : public PresenterOf<XWaveSettlementView> {
public:
    // Both counts include the wave that has just ended.
    void Open(std::optional<bool> isWin, std::optional<int> totalWave, std::optional<int> winWave);
    void Next();
};

class XWaveSettlementView final : public ViewOf<XWaveSettlementPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_WaveSettlementWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override { OnLateClick("action/btn_next", &XWaveSettlementPresenter::Next); }
    void OnOpened() override { HoldTaps(1); }

    // Shows the score before the wave, and then what the wave has changed.
    void SetView(bool isWin, int totalWave, int winWave);

private:
    engine::Task<> WinTrophy(int slot);
    engine::Task<> LoseLife(int slot);
    engine::UiComponent* Slot(std::string_view list, int index) const;   // null if there is no such slot
};

}   // namespace game
