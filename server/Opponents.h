#pragma once

#include "server/Request.h"
#include "server/World.h"

// Finds other players to fight with. There may be few: the nearest one always counts.
namespace server {

std::string FindOpponent(Store::Texts& texts, const Request& request, World& world);
// Seven, filled up with people who are made up.
std::string FindChessOpponents(Store::Texts& texts, const Request& request, World& world);

}   // namespace server
