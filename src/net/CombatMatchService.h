#pragma once

#include "data/hero/HeroData.h"
#include "net/ServiceBase.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

// Another player as an opponent, with the field names of the server.
struct OpponentMatchData {
    int icon = 0;   // PlayerIconCfg, 0: none chosen
    std::string uname;
    int frame = 0;   // PlayerIconCfg, 0: none chosen
    int cup = 0;
    int auto_chess_cup = 0;
    int cp = 0;   // sum of the levels of the deployed heroes
    std::string frid;
    int area = 0;   // AutoChessAreaCfg
    std::vector<std::shared_ptr<HeroData>> dress_heros;
    std::string match_attr;   // {hero: {attribute: value}} as JSON; empty: none
    bool isSelf = false;      // the player's own copy
};
RECORD(OpponentMatchData, icon, uname, frame, cup, auto_chess_cup, cp, frid, area, dress_heros, match_attr, isSelf)

// Finds opponents among the other players.
class CombatMatchService : public ServiceBase {
public:
    struct Wish {
        std::string matchid;   // another one for each search
        int cups = 0;
        int rank = 0;   // ArenaRankCfg
        int cp = 0;
        int type = 1;                 // 2: takes part in seasons
        int limit = 0;                // trophies from which players do
        float lower = 0, upper = 0;   // average level of the opponent's heroes
    };
    engine::Task<OpponentMatchData> Matching(Wish wish);

    // For a round of auto-chess: up to seven.
    engine::Task<std::vector<OpponentMatchData>> ChessMatching();
};

}   // namespace game
