#include "support/daily/Errands.h"

#include "data/items/SimDataManager.h"
#include "support/daily/DailyPlayer.h"

// Income comes before spending, and the tasks last, since the other errands complete some. Their rewards may pay for a
// technology, which is a daily task too.
void RunErrands(DailyPlayer& player) {
    using namespace errands;
    for (const auto errand : {OpenChests, ReadMail, CheckIn, CollectIdleRewards, Patrol, ClaimRankRewards,
                              ClaimFreeGifts, ClaimSeasonPass, VisitFestival, EmptyBag, GoShopping, TendCrew,
                              ClaimDailyTasks, ClaimFirstWeek, LearnTechnologies, ClaimDailyTasks}) {
        errand(player);
        player.GoToHarbour();
    }
}

namespace errands {

int Held(int itemId) { return game::SimDataManager::Ins().GetResItemNum(itemId); }

void PressAll(DailyPlayer& player, std::string_view path, const screen::PartTest& test) {
    player.Repeat(path, [&] {
        engine::UiObject* part = screen::FindBelow(path, test);
        if (part) player.Press(*part);
        return part != nullptr;
    });
}

}   // namespace errands
