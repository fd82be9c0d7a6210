#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/chess/ChessMatchWindows.h"
#include "features/chess/ChessRankWindows.h"
#include "features/chess/SelectAreaWindow.h"
#include "framework/ui/UIManager.h"
#include "net/MatchDataManager.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

const std::vector<std::string> names = {"Salty Meg", "One-Eyed Jack", "Blackfin Morgan", "Mad Marisol", "Old Barnacle",
                                        "Red Ching", "Tamsin Tide",   "Gunpowder Gus",   "Lady Squall", "Pegleg Pia"};

Args Join(int vipGames) {
    ChessManager::Ins().RefreshSeasonCfg();
    GetData<ChessData>().CurArenaId = 6;
    GetData<ChessData>().TotalPoint = 1240;
    GetData<PlayerDB>().AutoChessCupNum = 1240;
    GetData<PlayerDB>().ChessVipCount = vipGames;
    return {};
}

ChessService::RankList Boards() {
    Join(0);
    ChessService::RankList boards{1240, 5, {}, {}};
    for (int i = 0; i < int(names.size()); ++i)
        boards.rank_list.push_back(
            {i == 0 ? 12'345 : 2000 - 190 * i, i + 1, names[size_t(i)], i % 9 + 1, 101 + i % 6, "", ""});
    for (const int area : {3, 6, 8, 1, 7, 2, 5, 4}) {
        const int rank = int(boards.area_rank_list.size()) + 1;
        boards.area_rank_list.push_back({52'000 / rank, rank, area});
    }
    return boards;
}

Args Lobby() {
    Join(0);
    MatchDataManager::Ins().RefreshHatchMonsterType();
    std::vector<OpponentMatchData> opponents(7);
    for (int i = 0; OpponentMatchData & opponent : opponents) {
        opponent.uname = names[size_t(i++)];
        opponent.icon = i + 1;
        opponent.frame = 101 + i % 6;
        opponent.area = i;
        opponent.auto_chess_cup = 1150 + 23 * i;
    }
    return {opponents};
}

void HalfLoaded() {
    ChessLoadingView& view = GetWindow<ChessLoadingPresenter>()->View();
    for (int row = 0; row < 8; ++row) view.MoveBar(row, 20 + 37 * row % 78, 0.1f);
}

}   // namespace

std::vector<WindowSample> ChessSamples() {
    return {{"Chess", "plain", [] { return Join(0); }},
            {"Chess", "vip", [] { return Join(38); }},
            {"SelectArea", "proposed", [] { return Args{6}; }},
            {"SelectArea", "refused", [] { return Args{6}; }, false,
             [] { GetWindow<SelectAreaPresenter>()->View().ShowWayBack(); }},
            {"ChessMatch", "searching", {}},
            {"ChessMatch", "found", {}, false, [] { GetWindow<ChessMatchPresenter>()->View().SetMatchSuccess(); }},
            {"ChessLoading", "eight", Lobby, false, HalfLoaded},
            {"ChessRankTag", "area", [] { return Args{Boards()}; }},
            {"ChessRankArea", "fifth",
             [] {
                 return Args{int64_t{1240}, 5, Boards().rank_list};
             }},
            {"ChessRankArea", "empty",
             [] {
                 return Join(0), Args{int64_t{0}, 0, std::vector<ChessRankItem>()};
             }},
            {"ChessRankGlobal", "second", [] { return Args{Boards().area_rank_list}; }},
            {"ChessRankReward", "area",
             [] {
                 return Join(0), Args{EChessRankType::Area, 5};
             }},
            {"ChessRankReward", "world",
             [] {
                 return Args{EChessRankType::Global, 2};
             }},
            {"ChessVip", "inactive", [] { return Join(0); }},
            {"ChessVip", "active", [] { return Join(38); }}};
}

}   // namespace tools
