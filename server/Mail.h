#pragma once

#include "server/Request.h"

namespace server {

std::string GetMails(Store::Texts& texts, const Request& request);

}   // namespace server
