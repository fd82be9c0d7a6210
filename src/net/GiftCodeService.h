#pragma once

#include "data/blocks/MailData.h"
#include "net/ServiceBase.h"

#include <string>
#include <vector>

namespace game {

class GiftCodeService : public ServiceBase {
public:
    // What the code is good for, as the player typed it. Throws ServerException for one that is not good.
    engine::Task<std::vector<Mail::Item>> Verify(std::string code);
};

}   // namespace game
