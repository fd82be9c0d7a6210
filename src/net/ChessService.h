#pragma once

#include "engine/core/value/Record.h"
#include "net/ServiceBase.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace game {

// A player on the board of his area.
struct ChessRankItem {
    int64_t rank_value = 0;
    int rank = 0;
    std::string name;
    int icon = 0;
    int frame = 0;
    std::string frid;
    std::string v;   // version of his game
};
RECORD(ChessRankItem, rank_value, rank, name, icon, frame, frid, v)

// An area on the board of the world.
struct ChessAreaRankItem {
    int64_t rank_value = 0;
    int rank = 0;
    int area = 0;   // AutoChessAreaCfg
};
RECORD(ChessAreaRankItem, rank_value, rank, area)

// The ladder of the auto-chess mode. A season's tag is its start in seconds since 1970.
class ChessService : public ServiceBase {
public:
    engine::Task<int> GetArea();
    engine::Task<> SetArea(int area);

    // Adds the points of one battle. A repeated request with the same time adds nothing. Returns the total and the
    // position.
    engine::Task<std::pair<int64_t, int>> UpdGroup(int64_t tag, int rankValue, int64_t checkTime);

    struct RankList {
        int64_t rank_value = 0;   // the player's own
        int rank = 0;             // 0 or less: not on the board
        std::vector<ChessRankItem> rank_list;
        std::vector<ChessAreaRankItem> area_rank_list;
    };
    engine::Task<RankList> GetRankList(int64_t tag);
};

}   // namespace game
