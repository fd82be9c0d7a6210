#pragma once

#include "server/Mail.h"

#include <string>
#include <vector>

namespace server {

// Once for each player.
std::string RedeemGiftCode(Store::Texts& texts, const Request& request, World& world);

// Throws when an item is listed twice.
void SetGiftCode(Store::Texts& texts, const std::string& code, const std::vector<Item>& items);

}   // namespace server
