#include "battle/flow/LobbyPairing.h"

#include "battle/core/Combatant.h"
#include "engine/math/Random.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr int triesWithHistory = 8;

// Takes members from the back of the pool. Each gets the last one who is not among his `recentCount` latest opponents,
// or the only one who is left, or else nobody.
std::vector<LobbyPair> PairUp(std::vector<Opponent*> pool, int recentCount) {
    std::vector<LobbyPair> pairs;
    for (size_t left = pool.size() / 2; left > 0; --left) {
        Opponent* member = pool.back();
        pool.pop_back();
        const std::vector<int> recent = member->GetMatchInsID(pool.size() == 1 ? 0 : recentCount);
        const auto isNew = [&](const Opponent* other) { return std::ranges::count(recent, other->InsID) == 0; };
        const auto partner = std::find_if(pool.rbegin(), pool.rend(), isNew);
        if (partner == pool.rend()) continue;
        pairs.push_back({member, *partner});
        pool.erase(std::next(partner).base());
    }
    return pairs;
}

}   // namespace

std::vector<LobbyPair> DrawLobbyPairs(Opponent& player, const std::vector<Opponent*>& others) {
    const auto hasPlayer = [&](const LobbyPair& pair) { return pair.First == &player || pair.Second == &player; };
    std::vector<Opponent*> pool = others;
    pool.push_back(&player);
    const size_t fights = pool.size() / 2;
    for (int attempt = 0; attempt < triesWithHistory; ++attempt) {
        engine::SharedRandom().Shuffle(pool);
        const std::vector<LobbyPair> pairs = PairUp(pool, int(fights));
        if (pairs.size() == fights && std::ranges::any_of(pairs, hasPlayer)) return pairs;
    }
    std::swap(*std::ranges::find(pool, &player), pool.back());
    return PairUp(pool, 0);
}

}   // namespace game::battle
