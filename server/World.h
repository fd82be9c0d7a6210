#pragma once

#include "engine/json/Json.h"
#include "engine/math/Random.h"
#include "framework/table/TableReader.h"

#include <memory>
#include <string>
#include <vector>

namespace server {

// A player as others meet him.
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

// The server's view of the game's tables. Only one step at a time may use it.
class World {
public:
    // Without tables there are no areas and no crew.
    explicit World(std::unique_ptr<game::TableReader> tables) : _tables(std::move(tables)) {}

    // Of the auto-chess mode. Without any, all are allowed.
    std::vector<int> Areas();
    bool IsArea(int area);

    // Generates an opponent for a round of players with this many auto-chess trophies.
    std::optional<Opponent> CrewMember(int chessCup, engine::Rng& random);

private:
    std::unique_ptr<game::TableReader> _tables;
};

}   // namespace server
