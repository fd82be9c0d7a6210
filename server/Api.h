#pragma once

#include "server/Request.h"
#include "server/World.h"

#include <string>

// The signed requests of the game, by method and path below "/api".
namespace server {

class Api {
public:
    Api(Store& store, std::string appKey, std::unique_ptr<game::TableReader> tables)
        : _store(store), _appKey(std::move(appKey)), _world(std::move(tables)) {}

    // Returns the whole reply. Throws BadRequest for an unknown path and a wrong signature.
    std::string Answer(const Request& request);

private:
    void CheckSignature(const Request& request) const;

    Store& _store;
    const std::string _appKey;
    World _world;   // only used within steps of the store
};

}   // namespace server
