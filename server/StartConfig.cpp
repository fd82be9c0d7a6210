#include "server/StartConfig.h"

namespace server {
namespace {

constexpr const char* configName = "start";
std::string StatusName(const std::string& player) { return "status/" + player; }

}   // namespace

std::string GetStartConfig(Store::Texts& texts, const Request& request, World&) {
    auto config = texts.Read<StartConfig>(configName);
    if (texts.Get(StatusName(request.Player())))
        config.user_data_status = texts.Read<int>(StatusName(request.Player()));
    return engine::ToJsonText(config);
}

void SetStartConfig(Store::Texts& texts, const StartConfig& config) { texts.Write(configName, config); }

void SetAccountStatus(Store::Texts& texts, const std::string& player, int status) {
    texts.Write(StatusName(player), status);
}

}   // namespace server
