#pragma once

#include "server/Request.h"
#include "server/World.h"

#include <string>
#include <vector>

namespace server {

std::string TakeFeedback(Store::Texts& texts, const Request& request, World& world);

// A player's message to the developers.
struct Feedback {
    std::string Player;
    int64_t Time = 0;
    std::string Text;
    std::string Contact;
};
RECORD(Feedback, Player, Time, Text, Contact)

std::vector<Feedback> ReadFeedback(const Store::Texts& texts);   // the oldest first

}   // namespace server
