#pragma once

#include "net/ServiceBase.h"

#include <string>

namespace game {

// Brings the makers what a player writes to them.
class FeedbackService : public ServiceBase {
public:
    engine::Task<> Report(std::string content, std::string email);
};

}   // namespace game
