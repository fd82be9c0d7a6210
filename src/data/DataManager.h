#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "tables/GlobalCfg.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// The global numbers of the game, such as prices and limits, by their key in content/tables/Global.csv.
class DataManager {
public:
    // Of two rows with the same key the first counts.
    static const engine::OrderedMap<std::string, const GlobalCfg*>& GlobalCfgs();

    // A number of the first group. One that is missing is logged and counts as 0.
    static int GlobalInt(std::string_view key, size_t place = 0);
    static float GlobalFloat(std::string_view key, size_t place = 0);
    // Returns all numbers of one group; empty if there is no such group.
    static std::vector<int> GlobalInts(std::string_view key, size_t group = 0);
};

}   // namespace game
