/*
 * Sends the crusade ranking requests and keeps most failures away from the caller. Exceptions
 * derived from std::exception are logged and replaced by an empty result, which the caller has to
 * check. GetRankList makes an exception for ServerException, which it passes on.
 */
#include "net/CrusadeService.h"

#include "engine/core/Log.h"
#include "net/ReplyData.h"
#include "net/ServiceErrors.h"

namespace game {
namespace {

using engine::Task;

void LogFailure(const std::exception& error) { engine::Log(engine::LogLevel::Error, error.what()); }

}   // namespace

// An empty result covers both a failed request and a reply that can't be read; only the log tells
// them apart.
Task<std::optional<CrusadeGroup>> CrusadeService::GetGroup(std::string tag, int lv) {
    try {
        const ServicePars pars{{"tag", tag}, {"lv", lv}};
        const std::string data = co_await Get("/dkRank/init_group", pars);
        co_return ReplyData(data).All<CrusadeGroup>();
    } catch (const std::exception& error) {
        LogFailure(error);
        co_return std::nullopt;
    }
}

Task<std::pair<int64_t, int>> CrusadeService::UpdGroup(Score score) {
    // Declared outside the try block, so that it can be returned after a failure too. If the
    // request itself throws, the caller gets (0, 0).
    std::pair<int64_t, int> result(0, 0);
    try {
        const ServicePars pars{{"group", score.group},         {"tag", score.tag},     {"uname", score.uname},
                               {"icon", score.icon},           {"frame", score.frame}, {"rank_value", score.rankValue},
                               {"check_time", score.checkTime}};
        const std::string data = co_await Post("/dkRank/upd", pars);
        const ReplyData reply(data);
        result.first = reply.Get<int>("rank_value");
        result.second = reply.Get<int>("rank");
    } catch (const std::exception& error) {
        LogFailure(error);
    }
    co_return result;
}

Task<std::optional<CrusadeRankData>> CrusadeService::GetRankList(std::string group, std::string tag) {
    try {
        const ServicePars pars{{"group", group}, {"tag", tag}};
        const std::string data = co_await Get("/dkRank/list", pars);
        co_return ReplyData(data).All<CrusadeRankData>();
    } catch (const ServerException&) {
        throw;
    } catch (const std::exception& error) {
        LogFailure(error);
        co_return std::nullopt;
    }
}

// Completes normally even if the request fails; the failure shows only in the log.
Task<> CrusadeService::ClearUserData() {
    try {
        co_await Post("/dkRank/gm_clear_user_data");
    } catch (const std::exception& error) {
        LogFailure(error);
    }
}

}   // namespace game
