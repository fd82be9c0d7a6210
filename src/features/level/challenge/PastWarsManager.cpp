/*
 * Works out the state of every past wars stage from two saved facts: how many stages of a chapter
 * are passed and which rewards were taken. GetStageState is the base for the red dot and for the
 * check before a reward is granted. Nothing derived is stored, so a change in progress shows at
 * the next call. The manager itself holds only the selected stage, which StartCombat sets and
 * PassCombat relies on.
 */
#include "features/level/challenge/PastWarsManager.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/PastWarsData.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/FightPastChallengeCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

using Chapter = FightPastChallengeCfg;

namespace {

PastWarsData& Progress() { return GetData<PastWarsData>(); }

}   // namespace

// The player has to be past the lock chapter: with LockLv 3, the chapter is closed in chapter 3
// and open from 4.
bool PastWarsManager::IsOpen(const Chapter& chapter) { return chapter.LockLv < CommonTools::GetCurChapter(); }

std::vector<const Chapter*> PastWarsManager::OpenChapters() {
    std::vector<const Chapter*> open;
    for (const Chapter& chapter : AllRows<Chapter>())
        if (IsOpen(chapter)) open.push_back(&chapter);
    return open;
}

PastWarDefine PastWarsManager::GetStageState(int chapterId, int stage) {
    // Stages count from 0, so the number passed is also the index of the current one. With 2
    // passed, stages 0 and 1 are done, 2 is Cur and 3 is Lock.
    const int passed = Progress().GetWarIndex(chapterId);
    if (stage >= passed) return stage == passed ? PastWarDefine::Cur : PastWarDefine::Lock;
    return Progress().CheckRewardReveice(chapterId, stage) ? PastWarDefine::Received : PastWarDefine::UnReceive;
}

bool PastWarsManager::HasStage(const Chapter& chapter, PastWarDefine state) {
    for (int stage = 0; stage < chapter.LevelDiff; ++stage)
        if (GetStageState(chapter.ID, stage) == state) return true;
    return false;
}

int PastWarsManager::CountPassedStages() {
    int passed = 0;
    // The saved count is capped at the chapter's length, so a count of 6 in a chapter of 5 stages
    // adds 5.
    for (const Chapter* chapter : OpenChapters())
        passed += std::min(Progress().GetWarIndex(chapter->ID), chapter->LevelDiff);
    return passed;
}

BtnState PastWarsManager::CheckCurState() {
    if (!SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::FightPastChallenge)) return BtnState::Lock;
    for (const Chapter* chapter : OpenChapters())
        if (HasStage(*chapter, PastWarDefine::UnReceive)) return BtnState::ShowRedPonit;
    return BtnState::HideRedPoint;
}

RewardMap PastWarsManager::ReceiveReward(int chapterId, int stage) {
    if (GetStageState(chapterId, stage) != PastWarDefine::UnReceive) return {};
    // Rolled once and kept, so that what is returned is what was granted.
    const RewardMap rewards = DropBag::Of(GetRow<Chapter>(chapterId).Reward[size_t(stage)]).Roll();
    RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::PastWarRewardReceive);
    // Must come before the refresh and the event below, which would otherwise still find the
    // reward waiting.
    Progress().ReceiveReward(chapterId, stage);
    CityEntries::Refresh("FightDay");
    ZaveDedi::EventMgr().Send(EventConfig::CityViewRedPoint);
    return rewards;
}

// Doesn't check the state of the stage. The caller must pass one that exists in both Monster and
// BossShow.
void PastWarsManager::StartCombat(int chapterId, int stage) {
    const Chapter& chapter = GetRow<Chapter>(chapterId);
    const CfgArray<int>& monsters = chapter.Monster[size_t(stage)];
    CurId = chapterId;
    CurIndex = stage;
    BossId = chapter.BossShow[size_t(stage)];
    MonsterIds.assign(monsters.begin(), monsters.end());
}

// Needs StartCombat first, as CurId is 0 until then. Only the chapter counts; CurIndex isn't used.
void PastWarsManager::PassCombat() const { Progress().PassWar(CurId); }

}   // namespace game
