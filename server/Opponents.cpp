#include "server/Opponents.h"

#include "server/Players.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <tuple>

namespace server {
namespace {

constexpr int nobodyElse = 1;
constexpr size_t chessOpponents = 7;
constexpr size_t choice = 5;   // how many of the best matches are drawn from

// All other players, best match first.
template <class Distance>
std::vector<std::string> OthersByDistance(const PlayerCards& cards, const std::string& player, Distance distance) {
    std::vector<std::pair<decltype(distance(PlayerCard())), std::string>> others;
    for (const auto& [name, card] : cards)
        if (name != player) others.emplace_back(distance(card), name);
    std::ranges::sort(others);
    std::vector<std::string> names;
    for (auto& [unused, name] : others) names.push_back(std::move(name));
    return names;
}

}   // namespace

std::string FindOpponent(Store::Texts& texts, const Request& request, World&) {
    const int64_t cup = request.Number("cup"), limit = request.Number("limit");
    const bool isInSeason = request.Number("type") == 2;
    const double lower = request.Fraction("lower"), upper = request.Fraction("upper");
    size_t fitting = 0;
    const auto distance = [&](const PlayerCard& card) {
        const bool isElsewhere = (card.Cup >= limit) != isInSeason;
        const bool isUnequal = card.AverageLevel < lower || card.AverageLevel > upper;
        fitting += !isElsewhere && !isUnequal;
        return std::tuple(isElsewhere, isUnequal, std::abs(double(card.Cup) - double(cup)));
    };
    const std::vector<std::string> others = OthersByDistance(ReadCards(texts), request.Player(), distance);
    if (others.empty()) throw Refusal(nobodyElse, "there is no other player");

    // The same search finds the same player again.
    const size_t draw = std::hash<std::string>()(request.Text("match_uid"));
    const std::string& found = others[draw % std::clamp<size_t>(fitting, 1, choice)];
    return engine::ToJsonText(ReadOpponent(texts, found).value());
}

std::string FindChessOpponents(Store::Texts& texts, const Request& request, World& world) {
    const PlayerCards cards = ReadCards(texts);
    const int cup = cards.Get(request.Player()).ChessCup;
    const auto distance = [&](const PlayerCard& card) { return std::abs(int64_t(card.ChessCup) - cup); };
    std::vector<Opponent> opponents;
    for (const std::string& other : OthersByDistance(cards, request.Player(), distance)) {
        if (opponents.size() == chessOpponents) break;
        Opponent opponent = ReadOpponent(texts, other).value();
        if (world.IsArea(opponent.area) && !opponent.dress_heros.empty()) opponents.push_back(std::move(opponent));
    }
    // Seeded by the minute, so that a repeated run of the game gets the same opponents.
    engine::Rng random(uint64_t(request.Now() / 60) * 10007 + uint64_t(cup));
    while (opponents.size() < chessOpponents) {
        std::optional<Opponent> member = world.CrewMember(cup, random);
        if (!member) break;
        opponents.push_back(*std::move(member));
    }
    engine::JsonWriter data;
    return data.BeginObject().Key("list").Write(opponents).EndObject().Take();
}

}   // namespace server
