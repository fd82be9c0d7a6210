/*
 * Opens the activity windows at chosen days of their calendar. Each helper makes a sample whose
 * Prepare first moves the clock with VisitOnDay and then gives the player some progress through
 * the activity's own tools. The clock and the save are shared by all samples, so the list has to
 * run forward in time.
 */
#include "data/blocks/ActiveFindTreasureData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftTools.h"
#include "features/activity/pass/ActiveSeasonPassWindow.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "tables/ActiveCenterCfg.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

enum { Shovel = 104001, Stamp = 104002 };

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }

// Moves the clock on to the given day of a period of the activity with this package.
void VisitOnDay(std::string_view ui, int day) {
    // Takes the first period of the package whose moment is not past. If there is none, the clock
    // and the chosen group stay as they are.
    for (const ActiveCenterCfg& row : AllRows<ActiveCenterCfg>()) {
        // Day 2 gives 2 * 86400 - 20000 = 152800 seconds after the start, which is late on the
        // second day.
        const int64_t moment =
            OperationActivityManager::GetStartTimeByID(row.ID) + day * engine::SecondsPerDay - 20'000;
        // The hour of tolerance lets samples share a day: the clock has run on a little while the
        // one before was shown, and goes back to the same moment here.
        if (row.ActiveUI != ui || moment < TimeManager::GetCurSeconds() - 3600) continue;
        // Raises the player's highest cups to what the activity asks for, but never lowers them.
        GetData<PlayerDB>().MaxCupNum = std::max(GetData<PlayerDB>().MaxCupNum.Get(), row.NeedTrophy);
        TimeManager::SetSeconds(moment);
        // Has to follow the change of the clock, so that the activities are brought up to the new
        // time before a window or tool asks for them.
        Activities().UpdateAllOperationActivites();
        Activities().ClickGroupId = OperationActivityManager::GroupIdOf(row);
        return;
    }
}

WindowSample Hunt(std::string theme, int day, int tenDraws) {
    // The captures are copies, because Prepare runs long after this function has returned.
    return {"ActiveFindTreasure", theme, [=] {
                VisitOnDay("ActiveFindTreasure_" + theme, day);
                // For four draws of ten this passes 44 shovels. They have to be there before the
                // loop draws.
                SimDataManager::Ins().ChangeResItemNum(Shovel, 10 * tenDraws + 4, {});
                for (int i = 0; i < tenDraws; ++i) ActiveFindTreasureTool::Draw(FindTreasureDrawNum::Ten);
                // The progress reward is only taken once the draws have brought the hunt beyond
                // its first loop.
                if (GetData<ActiveFindTreasureData>().GameLoop.Get() > 1)
                    ActiveFindTreasureTool::ReceiveProgressReward(0);
                return Args{};
            }};
}

WindowSample Pass(std::string theme, int day, int stamps, bool isBought) {
    return {"ActiveSeasonPass", theme, [=] {
                VisitOnDay("ActiveSeasonPass_" + theme, day);
                SimDataManager::Ins().ChangeResItemNum(Stamp, stamps, {});
                // Takes the free reward of level 1, so the picture has a received reward beside
                // the open ones.
                ActiveSeasonPassTools::ReceiveReward(1, SeasonPassLevel::SeasonPassFree);
                if (isBought) ActiveSeasonPassTools::BuySeasonPass(SeasonPassLevel::SeasonPassBase);
                return Args{};
            }};
}

WindowSample Gift(std::string theme, int day, int taken) {
    return {"EndlessGift", theme, [=] {
                VisitOnDay("ActiveEndlessGift_" + theme, day);
                for (int i = 0; i < taken; ++i) EndlessGiftTools::AddGiftEndlessStall();
                return Args{};
            }};
}

// For windows that gather several activities; `ui` only decides the moment and the group, and the
// state stays empty.
WindowSample Hub(std::string window, std::string ui, int day) {
    return {std::move(window), {}, [=] {
                VisitOnDay(ui, day);
                return Args{};
            }};
}

}   // namespace

// In the order of the calendar.
std::vector<WindowSample> ActivitySamples() {
    // Days count from the start of each activity's own period, so day 7 of one can come after day
    // 12 of another.
    return {
        Hub("ActiveTag", "ActiveSeasonPass_Spring", 2),
        Hunt("Spring", 2, 1),
        Pass("Spring", 2, 240, false),
        Gift("Spring", 2, 0),
        Hunt("Pirate", 3, 4),
        Pass("Pirate", 3, 260, true),
        Gift("Pirate", 3, 2),
        Hub("ActiveSum", "ActiveSeasonPass_Pirate", 12),
        Gift("Ghost", 7, 4),
        Pass("Ghost", 7, 2400, false),
        Hunt("Ghost", 14, 0),
    };
}

}   // namespace tools
