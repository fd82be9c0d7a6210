#include "features/ladder/season/ArenaSeasonPassTools.h"

#include "data/DataManager.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ArenaSeasonPassCfg.h"

#include <map>

namespace game::ArenaSeasonPassTools {

namespace {

engine::PerRun<std::map<int, Levels>> levelsBySeason;   // only of the seasons that were asked for

}   // namespace

const Levels* GetCurSeasonCfgs() {
    if (!ArenaSeasonPassManager::Ins().CheckSeasonOpen()) return nullptr;
    const int season = SeasonManager::Ins().FindCurrentSeasonCfg()->ID;
    const auto [found, isNew] = levelsBySeason->try_emplace(season);
    Levels& levels = found->second;
    if (isNew) {
        for (const ArenaSeasonPassCfg& row : AllRows<ArenaSeasonPassCfg>())
            if (row.SeasonId == season) levels.Set(row.Level, &row);
        if (levels.empty()) engine::Log(engine::LogLevel::Error, "没有找到赛季配置:", season);
    }
    return levels.empty() ? nullptr : &levels;
}

std::string_view GetIconRole() {
    if (!ArenaSeasonPassManager::Ins().CheckSeasonOpen()) return {};
    return SeasonManager::Ins().FindCurrentSeasonCfg()->ShowCharacterPic;
}

int GetBuyLvCount(ArenaSeasonPassBuyLv kind) {
    using enum ArenaSeasonPassBuyLv;
    return kind == Level1 ? 1 : kind == Level2 ? 5 : 10;
}

int GetBuyLvNeedDiamond(ArenaSeasonPassBuyLv kind) {
    if (kind == ArenaSeasonPassBuyLv::Level4) return 0;
    return DataManager::GlobalInt("R7ArenaSeasonPassBuyLevel" + std::to_string(int(kind)));
}

}   // namespace game::ArenaSeasonPassTools
