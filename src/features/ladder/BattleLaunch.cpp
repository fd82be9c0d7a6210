/*
 * Starts a ladder battle and fills in the opponent that is shown with it. EnterLevelChallenge
 * charges the tickets, counts the battle and announces the cost. It then has SetRandomOpponentInfo
 * write the shared ShownOpponent before the battle scene is loaded, so the scene finds the
 * opponent in place. That opponent is the one held by MatchDataManager or, without one, a made-up
 * player drawn from the shared random generator.
 */
#include "features/ladder/BattleLaunch.h"

#include "battle/XScene.h"
#include "battle/core/Combatant.h"
#include "battle/core/XGameConfig.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerAvatars.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "net/sdk/TASDK.h"
#include "tables/MapTitleCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/tools/CommonTools.h"

namespace game {
namespace {

// Collects the IDs of the wanted type first, so each has the same chance. The upper bound of the
// integer range is exclusive, which keeps the index inside the list. Without a matching row the
// result is 0.
int DrawIcon(PlayerIconType type) {
    std::vector<int> ids;
    for (const PlayerIconCfg& icon : AllRows<PlayerIconCfg>())
        if (icon.Type == int(type)) ids.push_back(icon.ID);
    return ids.empty() ? 0 : ids[size_t(engine::SharedRandom().Range(0, int(ids.size())))];
}

// A player with 1000 trophies gets an opponent with about 900 to 1100. Ten percent of 0 would
// always give 0, so that case draws 0 to 9 instead.
int DrawCups(int playerCups) {
    engine::Rng& random = engine::SharedRandom();
    if (playerCups == 0) return random.Range(0, 10);
    return engine::ToInt(random.Range(0.9f * float(playerCups), 1.1f * float(playerCups)));
}

}   // namespace

void EnterLevelChallenge(battle::CombatType combatType) {
    const int levelId = GetRow<MapTitleCfg>(CommonTools::GetCurChapter()).leveltype[0];
    constexpr int tickets = battle::XGameConfig::Combat::NeedTicket;
    GetData<LevelData>().UpdateTiming(int(CommonTools::GetUtcTimeStamp()));
    SimDataManager::Ins().TicketChanged(-tickets, TAEvents::NewResChangeReason::FightMainConsumeTicket);
    ++GetData<PlayerDB>().ChallengeTimes;
    ZaveDedi::EventMgr().Send(EventConfig::OnConsumeTicket, {.TicketNum = tickets});
    SetRandomOpponentInfo();
    ZaveDedi::SceneMgr().LoadScene<battle::XScene>({combatType, levelId});
    TASDK::Ins().Track(TAEvents::ButtonClick, TAParams::ButtonClick{"challenge_button"});
}

void SetRandomOpponentInfo() {
    battle::ShownOpponent& shown = battle::ShownOpponent::Ins();
    if (const OpponentMatchData* found = MatchDataManager::Ins().OpponentData()) {
        shown = {found->cup, found->uname, found->icon, found->frame};
        return;
    }
    shown.OpponentCup = DrawCups(GetData<PlayerDB>().CupNum);
    // The number is padded to six digits: 42 gives "Player000042". The highest draw is 999999, so
    // the name keeps its length.
    shown.OpponentName = engine::Format("Player{0:D6}", engine::SharedRandom().Range(1, 1'000'000));
    shown.OpponentAvatarId = DrawIcon(PlayerIconType::Avatar);
    shown.OpponentFrameId = DrawIcon(PlayerIconType::Frame);
}

}   // namespace game
