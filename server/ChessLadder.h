#pragma once

#include "server/Request.h"
#include "server/World.h"

#include <string>

// The auto-chess mode: each player belongs to an area, and players and areas collect points over a season. A season's
// tag is its start. Since few people share a machine, made-up rivals compete with them.
namespace server {

std::string GetArea(Store::Texts& texts, const Request& request, World& world);
std::string SetArea(Store::Texts& texts, const Request& request, World& world);
std::string AddChessPoints(Store::Texts& texts, const Request& request, World& world);
std::string GetChessBoards(Store::Texts& texts, const Request& request, World& world);

int ReadArea(const Store::Texts& texts, const std::string& player);   // 0: none chosen

}   // namespace server
