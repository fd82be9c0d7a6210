#pragma once

#include "net/ServiceBase.h"

#include <string>

namespace game {

// Sends a player's feedback to the developers.
class FeedbackService : public ServiceBase {
public:
    engine::Task<> Report(std::string content, std::string email);
};

}   // namespace game
