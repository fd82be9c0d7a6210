#pragma once

#include "server/Mail.h"

#include <string>
#include <vector>

namespace server {

// The same player gets the same answer again, because an earlier one may have been lost. The game grants each code
// once.
std::string RedeemGiftCode(Store::Texts& texts, const Request& request, World& world);

// Throws when nobody could redeem the code, and when an item is missing or listed twice.
void SetGiftCode(Store::Texts& texts, const std::string& code, const std::vector<Item>& items);

}   // namespace server
