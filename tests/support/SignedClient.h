/*
 * Sends requests that carry the player's standard fields and a signature over all fields. Get and
 * Post both complete their own copy of the fields first, then block until the server answers.
 */
#pragma once

#include "engine/crypto/Digest.h"
#include "engine/json/Json.h"

#include <httplib.h>

#include <map>
#include <string>

// Asks a server as the game does, but waits for the answer.
class SignedClient {
public:
    using Fields = std::map<std::string, std::string>;

    SignedClient(const std::string& address, std::string player, std::string appKey)
        : _http(address), _player(std::move(player)), _appKey(std::move(appKey)) {}

    static std::string Sign(const Fields& fields, const std::string& appKey) {
        // The map sorts by name, so b=2 and a=1 are signed as "a=1&b=2", whatever order they were
        // given in.
        std::string text;
        for (const auto& [name, value] : fields) text += (text.empty() ? "" : "&") + name + "=" + value;
        return engine::Md5(engine::Md5(text) + appKey);
    }

    httplib::Result Get(const std::string& path, Fields fields = {}) {
        Complete(fields);
        return _http.Get(path, httplib::Params(fields.begin(), fields.end()), httplib::Headers());
    }
    httplib::Result Post(const std::string& path, Fields fields = {}) {
        Complete(fields);
        return _http.Post(path, httplib::Params(fields.begin(), fields.end()));
    }

private:
    void Complete(Fields& fields) const {
        // Insert leaves existing names alone, so a test can send its own uid or version. The
        // signature follows because it covers these too.
        fields.insert({{"uid", _player}, {"dev", "d1"}, {"v", "3.5.1"}, {"os", "Android"}});
        fields["sign"] = Sign(fields, _appKey);
    }

    httplib::Client _http;
    std::string _player, _appKey;
};
