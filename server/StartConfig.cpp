#include "server/StartConfig.h"

namespace server {

std::string GetStartConfig(Store::Texts&, const Request&) { return "{}"; }

}   // namespace server
