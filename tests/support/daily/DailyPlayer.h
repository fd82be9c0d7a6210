#pragma once

#include "engine/core/task/Life.h"
#include "support/GuideDriver.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class UiObject;
}

// The scripted player found no way on.
struct Stuck : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct FoughtBattle {
    bool IsAutoChess = false, IsWon = false, IsTied = false;
    int Place = 0;                          // in a game of auto-chess
    double StartSecond = 0;                 // since the game was started
    std::vector<std::string> PopUps = {};   // the windows that greeted him in the city afterwards
};

// One visit of a free player, from the start of the game to its end. He follows the tutorial, fights as a sensible
// ScriptedPlayer, and declines offers. He changes the game by taps alone; only his lists scroll without a
// finger. Paths are those of Screen.h. Every function throws Stuck if the game doesn't let him go on.
//
//     DailyPlayer player(device, moment, seed);
//     player.GoToHarbour();
//     RunErrands(player);   // Errands.h
//     player.FightOnLadder();
class DailyPlayer : public GuideDriver {
public:
    // `moment` sets the clocks of the device and its server, in seconds since 1970.
    DailyPlayer(std::filesystem::path device, int64_t moment, uint64_t seed);

    // Plays on until the city is quiet: through the tutorial, battles, rewards and pop-ups.
    void Settle();
    // Also closes the windows that are open, and returns to the Battle tab.
    void GoToHarbour();

    // From the harbour and back.
    void FightOnLadder();
    void PlayAutoChess();

    // These wait until the part can be tapped, tap it, and settle.
    void Press(std::string_view path);
    void Press(engine::UiObject& part);
    // Taps a button of the city. Returns false if it is hidden or locked.
    bool Enter(std::string_view cityEntry);
    // Calls `step` until it returns false. One that never does has tapped something that doesn't work.
    void Repeat(std::string_view what, const std::function<bool()>& step);
    // Waits, and taps nothing meanwhile.
    void Await(std::string_view what, const std::function<bool()>& condition);

    std::vector<FoughtBattle> Battles;    // also those that the tutorial has started
    std::vector<std::string> Greetings;   // the pop-ups at the start, before he could do anything

private:
    bool TryTap(const engine::UiObject* part);
    bool Dismiss();
    void Fight();
    void WatchPopUps();
    [[noreturn]] static void GiveUp(std::string_view what);

    uint64_t _seed;
    bool _isArriving = true, _isBackFromBattle = false;
    engine::Life _life;
};
