#pragma once

#include "server/Request.h"
#include "server/World.h"

// Finds other players to fight with. If nobody fits, the nearest one is taken.
namespace server {

std::string FindOpponent(Store::Texts& texts, const Request& request, World& world);
// Returns seven opponents, filled up with generated ones.
std::string FindChessOpponents(Store::Texts& texts, const Request& request, World& world);

}   // namespace server
