#include "server/World.h"

#include "engine/math/Numbers.h"
#include "engine/text/Date.h"
#include "tables/AutoChessAreaCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/AutoChessSeasonCfg.h"
#include "tables/PlayerIconCfg.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace server {
namespace {

using engine::Json;

constexpr int perCamp = 4;
constexpr int avatar = 1, frame = 2;   // PlayerIconCfg::Type

// The most active rival of an area plays three games a day, the fifth about one, and the last one every five days.
constexpr int rivalsPerArea = 60;
constexpr double mostGamesPerDay = 3, activityFalloff = 0.65;

using Weights = game::CfgArray<game::CfgArray<int>>;

// Draws up to `count` different ids by weight.
std::vector<int> Draw(const Weights& pairs, size_t count, engine::Rng& random) {
    std::vector<int> ids, weights, drawn;
    for (const auto& pair : pairs) {
        if (pair.size() < 2) continue;
        ids.push_back(pair[0]);
        weights.push_back(pair[1]);
    }
    while (drawn.size() < count && std::ranges::any_of(weights, [](int weight) { return weight > 0; })) {
        const auto place = size_t(random.Weighted(weights));
        drawn.push_back(ids[place]);
        weights[place] = 0;
    }
    return drawn;
}

const game::AutoChessRankCfg* RankOf(int chessCup, const game::Table<game::AutoChessRankCfg>& ranks) {
    for (const auto& rank : ranks)
        if (chessCup < rank.Rank) return &rank;
    return ranks.empty() ? nullptr : ranks.end() - 1;
}

void AddHeroes(Json& list, const Weights& weights, const game::CfgArray<int>& levels, engine::Rng& random) {
    const std::vector<int> ids = Draw(weights, std::min<size_t>(perCamp, levels.size()), random);
    for (size_t i = 0; i < ids.size(); ++i) {
        list.push_back({{"Uid", std::to_string(ids[i])},
                        {"Cid", ids[i]},
                        {"Lv", levels[i]},
                        {"LeaderSkillActive", false},
                        {"CardDressedIndex", {{"0", list.size()}}},
                        {"SkillLevels", nullptr},
                        {"SkillResetCount", 0}});
    }
}

int DrawIcon(int type, const game::Table<game::PlayerIconCfg>& icons, engine::Rng& random) {
    std::vector<int> free;
    for (const auto& icon : icons)
        if (icon.Type == type && icon.LockWay == 0) free.push_back(icon.ID);
    return free.empty() ? 0 : free[size_t(random.Range(0, int(free.size())))];
}

std::string DrawName(engine::Rng& random) {
    static constexpr const char* fronts[] = {"Salty", "Red",  "Iron", "Lucky", "Mad",  "Old",  "Storm", "Rusty",
                                             "Jolly", "Grey", "Wild", "Coral", "Gold", "Slim", "Foggy", "Bold"};
    static constexpr const char* backs[] = {"Hook", "Gull", "Finn",  "Crab", "Anne",  "Beard", "Tide", "Squid",
                                            "Kate", "Keel", "Pearl", "Eel",  "Shark", "Boots", "Mako", "Jib"};
    std::string name = fronts[random.Range(0, int(std::size(fronts)))];
    name += backs[random.Range(0, int(std::size(backs)))];
    return name + std::to_string(random.Range(1, 100));
}

// Returns 0 if no season starts at that moment.
int DaysOfSeason(int64_t start, const game::Table<game::AutoChessSeasonCfg>& seasons) {
    const std::string startTime = engine::WriteDate(engine::DateAt(start, engine::Utc8), "yyyyMMddHHmm");
    for (const auto& season : seasons)
        if (season.StartTime == startTime) return season.EndTime;
    return 0;
}

double AveragePoints(const game::AutoChessRankCfg* rank) {
    if (!rank || rank->WinTrophy.empty()) return 0;
    return std::accumulate(rank->WinTrophy.begin(), rank->WinTrophy.end(), 0.0) / double(rank->WinTrophy.size());
}

}   // namespace

std::vector<int> World::Areas() {
    std::vector<int> areas;
    if (_tables)
        for (const auto& area : _tables->GetTable<game::AutoChessAreaCfg>()) areas.push_back(area.ID);
    return areas;
}

bool World::IsArea(int area) {
    const std::vector<int> areas = Areas();
    return areas.empty() || std::ranges::find(areas, area) != areas.end();
}

std::optional<Opponent> World::CrewMember(int chessCup, engine::Rng& random) {
    const std::vector<int> areas = Areas();
    if (areas.empty()) return std::nullopt;
    const auto* rank = RankOf(chessCup, _tables->GetTable<game::AutoChessRankCfg>());
    if (!rank) return std::nullopt;

    Opponent member;
    AddHeroes(member.dress_heros, rank->AIRandomHeroWeight, rank->AIHeroLevel, random);
    AddHeroes(member.dress_heros, rank->AIRandomMonsterWeight, rank->AIMonsterLevel, random);
    for (const Json& hero : member.dress_heros) member.cp += engine::Get<int>(hero, "Lv");
    member.uname = DrawName(random);
    member.area = areas[size_t(random.Range(0, int(areas.size())))];
    member.auto_chess_cup = engine::ClampToInt(std::max<int64_t>(0, int64_t(chessCup) + random.Range(-10, 10)));
    const auto icons = _tables->GetTable<game::PlayerIconCfg>();
    member.icon = DrawIcon(avatar, icons, random);
    member.frame = DrawIcon(frame, icons, random);
    return member;
}

std::vector<Rival> World::Rivals(int area, int64_t seasonStart, int64_t now) {
    if (Areas().empty() || !IsArea(area)) return {};
    const int seasonDays = DaysOfSeason(seasonStart, _tables->GetTable<game::AutoChessSeasonCfg>());
    if (seasonDays <= 0) return {};
    const double days = std::clamp(double(now - seasonStart) / engine::SecondsPerDay, 0.0, double(seasonDays));
    const double averagePoints = AveragePoints(RankOf(0, _tables->GetTable<game::AutoChessRankCfg>()));
    const auto icons = _tables->GetTable<game::PlayerIconCfg>();

    engine::Rng random(uint64_t(seasonStart) * 1000 + uint64_t(area));
    std::vector<Rival> rivals;
    for (int place = 1; place <= rivalsPerArea; ++place) {
        Rival rival{DrawName(random), DrawIcon(avatar, icons, random), DrawIcon(frame, icons, random)};
        const double gamesPerDay = mostGamesPerDay / std::pow(place, activityFalloff);
        const double games = std::floor(days * gamesPerDay + random.Range(0.f, 0.99f));
        rival.Points = int64_t(games * averagePoints * random.Range(0.9f, 1.5f));
        if (rival.Points > 0) rivals.push_back(std::move(rival));
    }
    return rivals;
}

}   // namespace server
