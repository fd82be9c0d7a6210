#pragma once

#include "engine/core/value/Record.h"
#include "support/BattleDriver.h"
#include "support/ScriptedPlayer.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// A whole battle between the scripted player and the computer, on the ladder or in an auto-chess lobby. The same duel
// always takes the same course, so one that a bench reports can be looked at with `tools/shot battle`.
struct Duel {
    static constexpr int Deckhand = 2, Mate = 5, Skipper = 8;   // luck points that bring each level of opponent

    // Random crews of equal level, on a rank that has every map and boss.
    static Duel Even(uint64_t seed);
    // Everything is random: rank, levels, the size of the crews, the opponent and the way of playing.
    static Duel Wild(uint64_t seed);
    // The player's first battle, with the start crew.
    static Duel First(uint64_t seed);
    // Random crews in an auto-chess lobby of eight; the chess points choose the rank.
    static Duel Chess(uint64_t seed, int points);

    BattleSetup Setup;
    PlayStyle Style = PlayStyle::Sensible();
    int Level = 1;
    int LuckyPoint = Skipper;
    int CaptainSkillLevel = 0;   // of both captains
};

// What one side did in a duel.
struct DuelSide {
    std::vector<int> Crew, Cards;
    std::vector<int> Damage;   // by each of the crew
    int Hearts = 0, CaptainLevel = 0;
};
RECORD(DuelSide, Crew, Cards, Damage, Hearts, CaptainLevel)

struct DuelResult {
    int Seed = 0;
    std::string Map;
    bool HasEnded = false;
    float Score = 0;   // 1 for a win, 0.5 for a tie
    int Place = 0;     // in auto-chess
    int Turns = 0;
    float Seconds = 0, LongestWave = 0;
    std::string HeartsLost;   // for each turn: P the player lost one, O the opponent, B both, - nobody
    int Replacements = 0;
    DuelSide Player, Opponent;
    // What occurred: rows that were cast or given, and the classes on the shots and their patterns.
    std::vector<int> Skills, Buffs;
    std::vector<std::string> Shapes;
    std::vector<std::string> Errors;   // from the log
};
RECORD(DuelResult, Seed, Map, HasEnded, Score, Place, Turns, Seconds, LongestWave, HeartsLost, Replacements, Player,
       Opponent, Skills, Buffs, Shapes, Errors)

// Starts a new game, and plays the duel until the report is on screen. `eachFrame` is called before each frame of the
// fight and after the last, and can cut it short by returning false.
DuelResult Play(const Duel& duel, const std::function<bool(BattleDriver&)>& eachFrame = {});
