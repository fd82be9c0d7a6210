#include "server/World.h"

#include "tables/AutoChessAreaCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/PlayerIconCfg.h"

#include <algorithm>

namespace server {
namespace {

using engine::Json;

constexpr int perCamp = 4;
constexpr int avatar = 1, frame = 2;   // PlayerIconCfg::Type

using Weights = game::CfgArray<game::CfgArray<int>>;

// Different ones, as likely as their weights.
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
    member.uname = "Player" + std::to_string(random.Range(88000, 89000));
    member.area = areas[size_t(random.Range(0, int(areas.size())))];
    member.auto_chess_cup = std::max(0, chessCup + random.Range(-10, 10));
    const auto icons = _tables->GetTable<game::PlayerIconCfg>();
    member.icon = DrawIcon(avatar, icons, random);
    member.frame = DrawIcon(frame, icons, random);
    return member;
}

}   // namespace server
