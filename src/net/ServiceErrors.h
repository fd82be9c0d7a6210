#pragma once

#include <stdexcept>
#include <string>

namespace game {

// Why a request to the game server failed. Catch std::runtime_error where the kind does not matter.

// The server refused a valid request.
struct ServerException : std::runtime_error {
    ServerException(int code, const std::string& message)
        : std::runtime_error(message), ErrorCode(code), ErrorMsg(message) {}
    int ErrorCode;
    std::string ErrorMsg;
};

// Nothing was sent: this account plays offline only.
struct LimitNetException : std::runtime_error {
    LimitNetException() : std::runtime_error("限制联网") {}
};

// No answer, an HTTP error, or an answer that can't be read.
struct NetworkException : std::runtime_error {
    explicit NetworkException(const std::string& why);
};

// An answer of a kind that the game does not know.
struct DataFormatException : std::runtime_error {
    explicit DataFormatException(const std::string& reply);
};

}   // namespace game
