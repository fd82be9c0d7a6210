#pragma once

#include "data/blocks/MailData.h"
#include "net/ServiceBase.h"

#include <string>
#include <vector>

namespace game {

class GiftCodeService : public ServiceBase {
public:
    // Returns the rewards of the code, as the player typed it. Throws ServerException for an invalid code.
    engine::Task<std::vector<Mail::Item>> Verify(std::string code);
};

}   // namespace game
