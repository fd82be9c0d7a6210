#include "net/ServiceErrors.h"

#include "data/save/ServerErrorCode.h"

namespace game {

NetworkException::NetworkException(const std::string& why)
    : std::runtime_error(fmt::format("[{}]: {}", EServerErrorCode::NetworkError, why)) {}

DataFormatException::DataFormatException(const std::string& reply)
    : std::runtime_error(fmt::format("[{}]: {}", EServerErrorCode::ServerError, reply)) {}

}   // namespace game
