#pragma once

#include "battle/core/Combatant.h"

#include <vector>

namespace game {
struct OpponentMatchData;
}

namespace game::battle {

// The opponents of one battle scene, built from the match data or made up from the rank tables. A record keeps its
// address for the whole scene.
class OpponentManager {
public:
    explicit OpponentManager(Opponent& player) : _player(player) {}

    void InitMain();   // always leaves at least one opponent
    void InitAuto();

    Opponent* GetOpponent(int insID);   // also knows the player's id; null for an unknown one
    Opponent& MainOpponent() { return AllOpponent.begin()->Value; }
    std::vector<Opponent*> GetOpponents();

    // Adds a made-up opponent with a new id.
    Opponent& CreateDefaultOpponent();
    // The same with this id and line-up. A record that has the id already is updated in place.
    Opponent& CreateDefaultOpponent(int insID, LineUp heroDatas);

    // `count` pirates, as many sea monsters and a captain, for the rank of those trophies.
    static LineUp RandomHeros(int cups, int count);
    // Appends a captain for the rank of those trophies if the line-up has none.
    static void CheckCaptainData(LineUp& dressHeros, int cups);
    // The same for sea monsters. Two crews without any could never end their battle.
    static void CheckMonsterData(LineUp& dressHeros, int cups);
    // Sets the levels from a row of AutoChessRankCfg.
    static void SetDressHerosLv(const LineUp& dressHeros, int rank);
    // Copies of the heroes that can fight. Those that the tables don't know are logged and skipped.
    static LineUp CopyKnownHeros(const LineUp& heroes);
    static int StartHp();

    engine::OrderedMap<int, Opponent> AllOpponent;   // by InsID

private:
    Opponent& AddMatched(const OpponentMatchData& entry, int insID);

    Opponent& _player;
};

}   // namespace game::battle
