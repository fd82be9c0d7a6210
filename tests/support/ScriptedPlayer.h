#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/math/Random.h"

#include <cstdint>
#include <string>

namespace game::battle {
class BaseBattle;
class BattleBlock;
}   // namespace game::battle

class GameDriver;

// How a scripted player plays.
struct PlayStyle {
    // Never touches the screen.
    static PlayStyle Idle() { return {.Summons = false, .Merges = false, .Replaces = false, .LevelShare = 0}; }
    // Summons anywhere, merges every pair at once, and ignores his captain.
    static PlayStyle Careless() {
        return {.IsCareless = true, .MergesAtOnce = true, .Replaces = false, .LevelShare = 0};
    }
    // Buys a level that is cheap enough, fills the best cell first, merges on a full board, replaces when he is stuck,
    // and casts when a monster has come close.
    static PlayStyle Sensible() { return {}; }
    // Auto-chess begins with strong waves and is over sooner. There he merges every pair at once, and keeps most of his
    // silver for pirates: a level bought before the first wave usually costs him a heart.
    static PlayStyle SensibleInChess() { return {.MergesAtOnce = true, .LevelShare = 0.4f}; }

    bool IsCareless = false;   // summons anywhere and never casts
    bool MergesAtOnce = false;
    bool Summons = true;
    bool Merges = true;
    bool Replaces = true;
    float LevelShare = 0.7f;   // the share of his silver that a captain level may cost
};

// Plays the local player's side of the battle on screen, for as long as both exist. He looks at what the screen shows
// and acts only by tapping it, so each move takes him a moment.
//
//     BattleDriver game({.IsComputerOn = true});
//     ScriptedPlayer player(PlayStyle::Sensible());
//     EXPECT_EQ(PlayInRealTurns(game), EBattleState::Win);
class ScriptedPlayer {
public:
    explicit ScriptedPlayer(PlayStyle style, uint64_t seed = 1);

    // How often he has pressed each button.
    int Summons = 0, Merges = 0, Replacements = 0, Levels = 0, Cards = 0, Casts = 0;

private:
    using BattleBlock = game::battle::BattleBlock;

    engine::Task<> Play();
    engine::Task<> Move();
    engine::Task<> ChooseCard();
    // Taps the button once it is there, and counts that. It gives up after a second.
    engine::Task<> Press(std::string button, int* count);
    engine::Task<> UseCell(const BattleBlock* cell, std::string button, int* count);

    bool WantsLevel() const;
    bool WantsToCast() const;
    const BattleBlock* CellToSummonOn();
    const BattleBlock* CellToMerge() const;
    const BattleBlock* CellToReplace() const;

    const PlayStyle _style;
    engine::Rng _random;   // his own, so that his choices leave the battle's draws alone
    engine::Ref<game::battle::BaseBattle> _battle;
    engine::Life _life;
};

// Lets the battle on screen run to its end, with the full wait before each turn. It gives up after 20 minutes.
game::battle::EBattleState PlayInRealTurns(GameDriver& game);
