#pragma once

#include "net/ChessService.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace game {

struct CrusadeGroup {
    std::string group;
    int group_level = 0;
};
RECORD(CrusadeGroup, group, group_level)

using CrusadeRankItem = ChessRankItem;   // without a version

// The board of a group, with the player's own place.
struct CrusadeRankData {
    bool on_rank = false;
    int64_t rank_value = 0;
    int rank = 0;
    std::string uname;
    int icon = 0;
    int frame = 0;
    std::vector<CrusadeRankItem> rank_list;
    int group_level = 0;
};
RECORD(CrusadeRankData, on_rank, rank_value, rank, uname, icon, frame, rank_list, group_level)

// Boards of players in groups, for a mode that is still to come: nothing registers this service yet, and the server of
// this machine does not know it. A failure is logged and returns null, except where it says otherwise.
class CrusadeService : public ServiceBase {
public:
    engine::Task<std::optional<CrusadeGroup>> GetGroup(std::string tag, int lv);

    struct Score {
        std::string group, tag, uname;
        int icon = 0, frame = 0;
        int64_t rankValue = 0, checkTime = 0;
    };
    // Returns the player's points and position; 0 for a value that can't be parsed.
    engine::Task<std::pair<int64_t, int>> UpdGroup(Score score);

    // Throws ServerException when the server refuses.
    engine::Task<std::optional<CrusadeRankData>> GetRankList(std::string group, std::string tag);
    engine::Task<> ClearUserData();   // for tests of the mode
};

}   // namespace game
