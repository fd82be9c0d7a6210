#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <string>
#include <vector>

namespace game {

class GMView;

enum class GMSkipAdState { Default, Open, Close };   // Default: the console has not been opened yet

// The console's switches, which last for the run. That for dragging pirates is BattleHooks::CombatCanDrag.
struct GMTools {
    static GMTools& Ins();
    static constexpr float GMSpeed = 5;

    bool GMSpeedState = false;
    game::GMSkipAdState GMSkipAdState = game::GMSkipAdState::Default;
    bool GMMatchSelf = false;
};

// The console's actions, in the order of its list.
enum class GMEnum {
    AddGold,
    AddDiamonds,
    AddTrophies10,
    AddTrophies220,
    AddTrophies1000,
    AddResources,
    AddHeroes,
    SwitchClock,
    MatchSelf,
    WinBattle,
    LoseBattle,
    DragPirates,
    AddSilver,
    SpeedUp,
    NextWave,
    ShowDps,
    Unbeatable,
    AdTestSuite,
    RedeliverOrders,
    SkipAds,
    OpenStorePage,
    ClearData,
    Count
};

// The developer's console. It is shown over the city and the battle when the setting IsOpenGM is on; a double tap on
// its button opens the panel. An action that belongs to the other scene does nothing.
class GMPresenter final : public PresenterOf<GMView> {
public:
    void OnOpened() override;
    void OnClosed() override;
    void OnUpdate(float) override;

    void DoAction(GMEnum action);
    void SetWaveTime();   // resets the damage meter

    // These read the input next to their button.
    void OnPassClick();       // gives the opponent an upgrade card
    void OnGetFruitClick();   // gives the player one
    void OnGetDropClick();    // "bag" or "bag-rolls"
    void OnGetItemClick();    // "item" or "item-count"

private:
    void RefreshList();
    void UpdateDps();

    float _waveTime = 0, _timer = 0;   // seconds of battle that the meter has counted, and has yet to count
    float _damageBefore = 0, _overflowBefore = 0;   // dealt before it began
};

class GMView final : public ViewOf<GMPresenter> {
public:
    void SetUIConfig() override { SetConfig("GMWin", UILayer::GMWin, CacheTime::Max); }
    void OnCreated() override;

    void SetView(const std::vector<std::string>& titles);
    void ChangeState();   // shows or hides the panel
    void SetDpsVisible();
    void UpdateDps(float dps, float dpsWithOverflow);
    std::string GetInput(std::string_view name) const;
    // Shows a short animation in place of a rewarded video.
    void OpenGMSkipAd(engine::Callback<void()> then);

private:
    void OnActionClick();

    double _lastTapTime = -1;
};

}   // namespace game
