#pragma once

#include "server/Store.h"

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>

namespace server {

struct Request {
    std::string Method;
    std::string Path;
    std::map<std::string, std::string> Fields = {};   // of the address and the form
    std::string Body = "";
    std::string Secret = "";   // its header "Game-Secret"
    int64_t NowMs = 0;

    int64_t Now() const { return NowMs / 1000; }

    // Throw BadRequest if the field is missing or not a number.
    const std::string& Text(const std::string& field) const;
    int64_t Number(const std::string& field) const;
    double Fraction(const std::string& field) const;
    // The requesting player. The name is safe to use in a path of the store.
    const std::string& Player() const;
};

// Thrown for a malformed request, which changes nothing and gets this HTTP status.
struct BadRequest : std::runtime_error {
    BadRequest(int status, const std::string& why) : std::runtime_error(why), Status(status) {}
    int Status;
};

// Thrown to refuse a valid request. The game has its own texts for some of the codes.
struct Refusal : std::runtime_error {
    Refusal(int code, const std::string& why) : std::runtime_error(why), Code(code) {}
    int Code;
};

// Letters, digits, "-" and "_", at most 64.
void CheckPlayer(const std::string& name);

}   // namespace server
