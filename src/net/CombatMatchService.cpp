/*
 * Requests opponents from the server, one for a battle or a list for auto-chess. A single opponent
 * is read from the whole reply, the list from its "list" field.
 */
#include "net/CombatMatchService.h"

#include "net/ReplyData.h"

namespace game {

using engine::Task;

// Some keys differ from the field names: matchid is sent as match_uid, and cups as cup.
Task<OpponentMatchData> CombatMatchService::Matching(Wish wish) {
    const ServicePars pars{
        {"match_uid", wish.matchid}, {"cup", wish.cups},    {"rank", wish.rank},   {"cp", wish.cp},
        {"type", wish.type},         {"limit", wish.limit}, {"lower", wish.lower}, {"upper", wish.upper}};
    const std::string data = co_await Get("/battle/matching", pars);
    co_return ReplyData(data).All<OpponentMatchData>();
}

Task<std::vector<OpponentMatchData>> CombatMatchService::ChessMatching() {
    const std::string data = co_await Get("/auto_chess/matching");
    co_return ReplyData(data).Get<std::vector<OpponentMatchData>>("list");
}

}   // namespace game
