#pragma once

#include "net/ServicePars.h"

#include <string>

namespace game {

// The signature that the game server requires on each request.
struct SignUtils {
    static std::string GetSign(const ServicePars& pars);
    static std::string GetMD5(const std::string& data);   // 32 lower-case digits
};

}   // namespace game
