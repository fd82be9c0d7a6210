/*
 * Exchanges the ladder data of the auto-chess mode with the server. Each method sends its
 * parameters, waits for the reply and, except for SetArea, reads named fields from it. Nothing is
 * caught here, so exceptions are left to the caller.
 */
#include "net/ChessService.h"

#include "net/ReplyData.h"

namespace game {

using engine::Task;

Task<int> ChessService::GetArea() {
    const std::string data = co_await Get("/auto_chess/get_area");
    co_return ReplyData(data).Get<int>("area");
}

Task<> ChessService::SetArea(int area) {
    const ServicePars pars{{"area", area}};
    co_await Post("/auto_chess/set_area", pars);
}

// Returns the rank_value of the reply first and its rank second.
Task<std::pair<int64_t, int>> ChessService::UpdGroup(int64_t tag, int rankValue, int64_t checkTime) {
    const ServicePars pars{{"tag", tag}, {"rank_value", rankValue}, {"check_time", checkTime}};
    const std::string data = co_await Post("/auto_chess/upd", pars);
    const ReplyData reply(data);
    co_return std::pair<int64_t, int>(reply.Get<int>("rank_value"), reply.Get<int>("rank"));
}

// Fetches the player's own standing and both boards with one request, so they come from the same
// reply.
Task<ChessService::RankList> ChessService::GetRankList(int64_t tag) {
    const ServicePars pars{{"tag", tag}};
    const std::string data = co_await Get("/auto_chess/list", pars);
    const ReplyData reply(data);
    RankList list;
    list.rank_value = reply.Get<int64_t>("rank_value");
    list.rank = reply.Get<int>("rank");
    list.rank_list = reply.Get<std::vector<ChessRankItem>>("rank_list");
    list.area_rank_list = reply.Get<std::vector<ChessAreaRankItem>>("area_rank_list");
    co_return list;
}

}   // namespace game
