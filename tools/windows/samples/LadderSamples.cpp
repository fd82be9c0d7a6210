#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/R7RankWindow.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

Args Battles() {
    const std::vector<int> crew = {501001, 7,      504001, 6,      506001, 6,      507001, 5,      525001,
                                   7,      526001, 5,      529001, 4,      530001, 4,      601001, 3};
    const std::vector<int> enemies = {508001, 6, 510001, 7, 511001, 12, 531001, 5, 525001, 6, 602001, 2};
    const auto add = [&](int secondsAgo, int cups, int change, std::string name) {
        GetData<LevelData>().UpdateCombatRecords(
            {.PlayerHP = change > 0 ? 2 : 0,
             .OpponentHP = change < 0 ? 1 : 0,
             .Win = change > 0,
             .PlayerCup = cups,
             .DifCup = change,
             .OpponentCup = cups + 17,
             .Time = ToDateList(TimeManager::GetCurSeconds() - secondsAgo),
             .PlayerHeros = crew,
             .OpponentHeros = enemies,
             .OpponentName = std::move(name),
             .OpponentIcons = {"ui://Common/avatar_shark", "ui://Common/avatar_frame_wood"}});
    };
    add(200'000, 372, 30, "Salty Meg");
    add(9'900, 402, 0, "Madame Nell");
    add(7'500, 402, -12, "One-Eyed Jack");
    add(300, 390, 30, "Blackfin Morgan");
    return {};
}

// The rewards of the first `claimed` ranks are taken.
Args Road(int cups, int claimed) {
    PlayerDB& player = GetData<PlayerDB>();
    player.CupNum = cups;
    for (int rank = 1; rank <= claimed; ++rank) player.CupReceiveRankLevels.Edit().push_back(rank);
    return {};
}

void Press(const char* button) { GetWindow<R7RankPresenter>()->View().Part(button).FireClick(); }

}   // namespace

std::vector<WindowSample> LadderSamples() {
    const auto inSeason = [] { return Road(1100, 16); };
    return {{"BattleLog", "four", Battles},
            {"R7Rank", "climbing", [] { return Road(245, 5); }},
            {"R7Rank", "newcomer", [] { return Road(0, 0); }},
            {"R7Rank", "season", inSeason},
            {"R7Rank", "top", [] { return Road(4200, 31); }},
            {"R7Rank", "commodore", [] { return Road(2550, 27); }},
            {"R7Rank", "preview", [] { return Road(4200, 31); }, false, [] { Press("bar_com/box_btn"); }},
            {"R7Rank", "rules", inSeason, false, [] { Press("bar_com/info_btn"); }}};
}

}   // namespace tools
