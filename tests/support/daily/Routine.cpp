/*
 * Plays a day as three starts of the game on the same device directory and gathers their battles.
 * Each start has its own player, whose clock and seed both come from the moment of the visit.
 * Stuck is caught while that player still exists, so that the screen can be saved, and is thrown
 * again with the day and hour.
 */
#include "support/daily/Routine.h"

#include "engine/core/Log.h"
#include "support/daily/Screen.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

using namespace game;

namespace {

constexpr int64_t Hour = 3600, DayLength = 24 * Hour;
constexpr int64_t NewYear = 1'767'196'800;   // 2026, in UTC+8
constexpr int VisitHours[] = {8, 13, 20};
constexpr size_t BattlesPerVisit = 2;

void PlayVisit(DailyPlayer& player, const Routine::Activity& errands, bool isLast) {
    player.GoToHarbour();
    errands(player);
    // Battles of the tutorial count too. If it has already brought two, the loop is skipped and
    // the errands run just once.
    while (player.Battles.size() < BattlesPerVisit) {
        if (isLast && player.Battles.size() + 1 == BattlesPerVisit &&
            SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::AutoChess))
            player.PlayAutoChess();
        else
            player.FightOnLadder();
        if (player.Battles.size() == BattlesPerVisit) errands(player);
    }
}

}   // namespace

std::vector<FoughtBattle> Routine::PlayDay(int index) const {
    std::vector<FoughtBattle> battles;
    for (const int hour : VisitHours) {
        // Seed 1 begins 123 days after NewYear and seed 2 begins 146 days after it, so the days of
        // neighbouring seeds overlap once a run is longer than 23 days.
        const int64_t moment = NewYear + (100 + 23 * Seed + index) * DayLength + hour * Hour;
        const bool isLast = hour == *std::rbegin(VisitHours);
        DailyPlayer player(Device, moment, uint64_t(moment));
        player.Await("the city", [&] { return player.IsInCity() || screen::IsOpen("Announcement"); });
        engine::SetLogLevel(engine::LogLevel::Log, false);   // each start switches it on
        try {
            PlayVisit(player, Errands, isLast);
            if (isLast) AtNight(player);
        } catch (const Stuck& stuck) {
            const auto picture = std::filesystem::temp_directory_path() / fmt::format("stuck-{}.png", Seed);
            player.SavePicture(picture);
            throw Stuck(fmt::format("day {}, {}:00: {}; see {}", index + 1, hour, stuck.what(), picture.string()));
        }
        battles.insert(battles.end(), player.Battles.begin(), player.Battles.end());
    }
    return battles;
}
