#include "server/ChessLadder.h"

#include "net/ChessService.h"
#include "server/Players.h"

#include <algorithm>
#include <limits>

namespace server {
namespace {

using engine::JsonWriter;
using engine::OrderedMap;
using game::ChessAreaRankItem;
using game::ChessRankItem;

constexpr int noSuchArea = 2;
constexpr size_t shownPlayers = 100;

struct ChessScore {
    int64_t Points = 0;
    std::vector<int64_t> Battles;   // when they were settled: the game may report one again
    int Area = 0;                   // at the last battle: the player may choose another for the next season
};
RECORD(ChessScore, Points, Battles, Area)
using ChessScores = OrderedMap<std::string, ChessScore>;

using Areas = OrderedMap<std::string, int>;
constexpr const char* areasName = "chess/areas";
std::string SeasonName(const Request& request) { return "chess/" + std::to_string(request.Number("tag")); }

// The area that the player's points of this season count for.
int AreaOf(const std::string& player, const ChessScores& scores, const Areas& areas) {
    const ChessScore* score = scores.Find(player);
    return score && score->Area != 0 ? score->Area : areas.Get(player);
}

// Best first; on a tie, the player who got there earlier stays ahead.
template <class Place>
void Rank(std::vector<Place>& places) {
    std::ranges::stable_sort(places, [](const Place& a, const Place& b) { return a.rank_value > b.rank_value; });
    for (size_t i = 0; i < places.size(); ++i) places[i].rank = int(i) + 1;
}

std::vector<Rival> RivalsOf(int area, const Request& request, World& world) {
    return world.Rivals(area, request.Number("tag"), request.Now());
}

// Only rivals have a name yet, and only real players a "frid".
std::vector<ChessRankItem> PlayersOf(int area, const ChessScores& scores, const Areas& areas,
                                     std::vector<Rival> rivals) {
    std::vector<ChessRankItem> places;
    for (const auto& [player, score] : scores) {
        if (AreaOf(player, scores, areas) != area) continue;
        ChessRankItem place;
        place.rank_value = score.Points;
        place.frid = player;
        places.push_back(std::move(place));
    }
    for (Rival& rival : rivals)
        places.push_back({rival.Points, 0, std::move(rival.Name), rival.Icon, rival.Frame, "", ""});
    Rank(places);
    return places;
}

std::vector<ChessAreaRankItem> RankAreas(const ChessScores& scores, const Areas& areas, const Request& request,
                                         World& world) {
    OrderedMap<int, int64_t> sums;
    for (const int area : world.Areas()) {
        sums[area] = 0;
        for (const Rival& rival : RivalsOf(area, request, world)) sums[area] += rival.Points;
    }
    for (const auto& [player, score] : scores)
        if (const int area = AreaOf(player, scores, areas); area != 0) sums[area] += score.Points;
    std::vector<ChessAreaRankItem> places;
    for (const auto& [area, sum] : sums) places.push_back({sum, 0, area});
    Rank(places);
    return places;
}

ChessRankItem PlaceOf(const std::string& player, const std::vector<ChessRankItem>& places) {
    const auto own = std::ranges::find(places, player, &ChessRankItem::frid);
    return own == places.end() ? ChessRankItem() : *own;
}

void AddNames(std::vector<ChessRankItem>& places, const Store::Texts& texts) {
    const PlayerCards cards = ReadCards(texts);
    for (ChessRankItem& place : places) {
        if (place.frid.empty()) continue;
        const std::optional<Opponent> player = ReadOpponent(texts, place.frid);
        if (!player) continue;
        place.name = player->uname;
        place.icon = player->icon;
        place.frame = player->frame;
        place.v = cards.Get(place.frid).Version;
    }
}

}   // namespace

int ReadArea(const Store::Texts& texts, const std::string& player) { return texts.Read<Areas>(areasName).Get(player); }

// A player without an area is offered the one with the fewest players.
std::string GetArea(Store::Texts& texts, const Request& request, World& world) {
    const auto chosen = texts.Read<Areas>(areasName);
    int area = chosen.Get(request.Player());
    int64_t fewest = std::numeric_limits<int64_t>::max();
    for (const int offered : area == 0 ? world.Areas() : std::vector<int>()) {
        const int64_t players = std::ranges::count(chosen.Values(), offered);
        if (players >= fewest) continue;
        fewest = players;
        area = offered;
    }
    return JsonWriter().BeginObject().Key("area").Write(area).EndObject().Take();
}

std::string SetArea(Store::Texts& texts, const Request& request, World& world) {
    const int64_t area = request.Number("area");
    if (area != int(area) || !world.IsArea(int(area))) throw Refusal(noSuchArea, "there is no such area");
    auto areas = texts.Read<Areas>(areasName);
    areas.Set(request.Player(), int(area));
    texts.Write(areasName, areas);
    return "{}";
}

std::string AddChessPoints(Store::Texts& texts, const Request& request, World& world) {
    const std::string& player = request.Player();
    const int64_t points = request.Number("rank_value"), battle = request.Number("check_time");
    if (points != int(points)) throw BadRequest(400, "rank_value is too large");
    auto scores = texts.Read<ChessScores>(SeasonName(request));
    const auto areas = texts.Read<Areas>(areasName);
    ChessScore& score = scores[player];
    if (std::ranges::find(score.Battles, battle) == score.Battles.end()) {
        score.Points += points;
        score.Battles.push_back(battle);
        score.Area = areas.Get(player);
        texts.Write(SeasonName(request), scores);
    }
    const int area = AreaOf(player, scores, areas);
    const ChessRankItem place = PlaceOf(player, PlayersOf(area, scores, areas, RivalsOf(area, request, world)));
    JsonWriter data;
    data.BeginObject().Key("rank_value").Write(place.rank_value).Key("rank").Write(place.rank);
    return data.EndObject().Take();
}

std::string GetChessBoards(Store::Texts& texts, const Request& request, World& world) {
    const auto scores = texts.Read<ChessScores>(SeasonName(request));
    const auto areas = texts.Read<Areas>(areasName);
    const int area = AreaOf(request.Player(), scores, areas);
    std::vector<ChessRankItem> players = PlayersOf(area, scores, areas, RivalsOf(area, request, world));
    const ChessRankItem own = PlaceOf(request.Player(), players);
    if (players.size() > shownPlayers) players.resize(shownPlayers);
    AddNames(players, texts);
    JsonWriter data;
    data.BeginObject().Key("rank_value").Write(own.rank_value).Key("rank").Write(own.rank);
    data.Key("rank_list").Write(players).Key("area_rank_list").Write(RankAreas(scores, areas, request, world));
    return data.EndObject().Take();
}

}   // namespace server
