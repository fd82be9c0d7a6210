#pragma once

#include "server/Request.h"

namespace server {

// What the game asks at its start: whether it is too old, which table pack there is, how the player's account stands.
std::string GetStartConfig(Store::Texts& texts, const Request& request);

}   // namespace server
