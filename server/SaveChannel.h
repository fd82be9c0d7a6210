#pragma once

#include "server/Request.h"

#include <string>

// The players' saved data: the last text of each table of each player.
namespace server {

class SaveChannel {
public:
    SaveChannel(Store& store, std::string dataKey) : _store(store), _dataKey(std::move(dataKey)) {}

    // These return the body of the answer.
    std::string Save(const Request& request);
    std::string Load(const Request& request);
    std::string Delete(const Request& request);
    std::string Time(const Request& request);

private:
    Store& _store;
    const std::string _dataKey;
};

using SavedTables = engine::OrderedMap<std::string, std::string>;
SavedTables ReadSaved(const Store::Texts& texts, const std::string& player);
std::optional<std::string> ReadSavedTable(const Store::Texts& texts, const std::string& player,
                                          const std::string& table);
// Adds tables or replaces them.
void WriteSaved(Store::Texts& texts, const std::string& player, const SavedTables& tables);
void RemoveSaved(Store::Texts& texts, const std::string& player);

}   // namespace server
