#pragma once

#include "engine/json/Json.h"
#include "engine/math/Random.h"
#include "framework/table/TableReader.h"

#include <memory>
#include <string>
#include <vector>

namespace server {

// A player as the opponent of others.
struct Opponent {
    int icon = 0;
    std::string uname;
    int frame = 0;
    int cup = 0;
    int auto_chess_cup = 0;
    int cp = 0;
    std::string frid;
    int area = 0;
    engine::Json dress_heros = engine::Json::array();
    std::string match_attr;
};
RECORD(Opponent, icon, uname, frame, cup, auto_chess_cup, cp, frid, area, dress_heros, match_attr)

// A made-up player on the auto-chess leaderboards.
struct Rival {
    std::string Name;
    int Icon = 0, Frame = 0;
    int64_t Points = 0;
};

// The server's view of the game's tables. Only one step at a time may use it.
class World {
public:
    // Without tables there are no areas and no generated players.
    explicit World(std::unique_ptr<game::TableReader> tables) : _tables(std::move(tables)) {}

    // The areas of the auto-chess mode. If there are none, IsArea accepts any number.
    std::vector<int> Areas();
    bool IsArea(int area);

    // Generates an opponent for a round of players with this many auto-chess trophies.
    std::optional<Opponent> CrewMember(int chessCup, engine::Rng& random);
    // The rivals of an area who have scored by `now` in the season that starts at `seasonStart`; none if there is no
    // such season. They follow from the arguments alone, so nothing is stored, and they stop scoring when the season
    // ends.
    std::vector<Rival> Rivals(int area, int64_t seasonStart, int64_t now);

private:
    std::unique_ptr<game::TableReader> _tables;
};

}   // namespace server
