/*
 * Draws the content of each day's challenge, counts its attempts and decides the state of its
 * score boxes. The day's state lives in one saved block that the methods share through Today().
 * Init or ResetData clears that block and RandomBuff fills in the buffs, while the monsters,
 * bosses and map wait for SetDifficulty. GetChallengeState then decides whether Challenge may take
 * an attempt or AddAttempt is needed first. Rules that depend on the table use its row for Normal
 * difficulty.
 */
#include "features/level/challenge/DailyChallengeManager.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/DailyChallengeData.h"
#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Random.h"
#include "features/level/challenge/PastWarsManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/FightDayCfg.h"
#include "tables/MapTitleCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>
#include <stdexcept>

namespace game {

namespace Config = GameConfig::DailyChallengeConfig;

namespace {

DailyChallengeData& Today() { return GetData<DailyChallengeData>(); }

bool IsUnlocked() { return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::FightDay); }

bool Contains(const auto& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

// The list must not be empty. The upper bound of Range has to be exclusive here: a list of 3 needs
// an index from 0 to 2.
const auto& PickOne(const auto& list) { return list[size_t(engine::SharedRandom().Range(0, int(list.size())))]; }

// Returns the candidates that share no clash group with a buff of the list.
std::vector<int> GetClashBuff(const std::vector<int>& buffs, const CfgArray<int>& candidates,
                              const CfgArray<CfgArray<int>>& clashes) {
    std::vector<int> left(candidates.begin(), candidates.end());
    // A group that contains a held buff removes all its members from the candidates. With buff 4
    // held and the groups {4, 7} and {8, 9}, the candidates 7, 8 and 9 shrink to 8 and 9.
    for (const int buff : buffs)
        for (const CfgArray<int>& group : clashes)
            if (Contains(group, buff)) std::erase_if(left, [&group](int id) { return Contains(group, id); });
    return left;
}

// Draws one of the candidates that isn't in the list yet. Adds nothing if none is left.
void AddRandomWithoutRepeat(std::vector<int>& list, const auto& candidates) {
    std::vector<int> left(candidates.begin(), candidates.end());
    std::erase_if(left, [&list](int id) { return Contains(list, id); });
    if (!left.empty()) list.push_back(PickOne(left));
}

bool IsShowShopRedDot() {
    const DailyChallengeData& today = Today();
    const FightDayCfg* row = DailyChallengeManager::GetCfgByDifficulty(DailyChallengeManager::Difficulty::Normal);
    if (today.ChallengeTimes == Config::FreeDailyChallengTimes || !row) return true;
    // The saved list and the table row can differ in length, so the loop stops at the shorter one.
    for (size_t box = 0; box < std::min(today.BoxRewardList->size(), row->RewardWave.size()); ++box)
        if (today.BoxRewardList->at(box) == 0 && today.MaxLayer >= row->RewardWave[box]) return true;
    return false;
}

}   // namespace

// A saved block already has its buffs.
void DailyChallengeManager::Init() {
    if (Today().IsChallenged != 0) return;
    Today().ResetData();
    RandomBuff();
}

void DailyChallengeManager::ResetData() {
    Today().ResetData();
    if (IsUnlocked()) RandomBuff();
}

void DailyChallengeManager::RandomBuff() {
    // IsChallenged records that the fixed first list has been handed out, not that a run was made:
    // Challenge doesn't touch it. Init reads the same flag to decide whether to start afresh.
    if (Today().IsChallenged == 0) {
        Today().BuffList = std::vector<int>(std::begin(Config::FirstBuffList), std::end(Config::FirstBuffList));
        Today().IsChallenged = 1;
        return;
    }
    const FightDayCfg& normal = GetCurDifficultyCfg();
    std::vector<int> buffs;
    // The good buff has to be drawn first, because the window takes the front of the list as the
    // good one.
    AddRandomWithoutRepeat(buffs, normal.BuffGood);
    // The growing list is passed in each time, so a bad buff can't clash with the good one or with
    // an earlier bad one. A row with no candidate left adds nothing, which makes the list shorter.
    for (const FightDayCfg& row : AllRows<FightDayCfg>())
        AddRandomWithoutRepeat(buffs, GetClashBuff(buffs, row.BuffBad, normal.ClashSkill));
    Today().BuffList = std::move(buffs);
}

void DailyChallengeManager::SetDifficulty(Difficulty difficulty) {
    const FightDayCfg* row = GetCfgByDifficulty(difficulty);
    // Leaves today's draw as it was if there is nothing to pick from, since PickOne needs a list
    // that isn't empty.
    if (!row || row->Monster.empty()) return;
    const CfgArray<int>& monsters = PickOne(row->Monster);
    std::vector<int> bosses;
    // One boss comes from each group. A group whose ids have all been drawn already adds none.
    for (const CfgArray<int>& group : row->Boss) AddRandomWithoutRepeat(bosses, group);

    DailyChallengeData& today = Today();
    today.MonsterList = std::vector<int>(monsters.begin(), monsters.end());
    today.BossList = std::move(bosses);
    today.MapLevelID = PickOne(AllRows<MapTitleCfg>()).ID;
    today.ChallengeLevel = GetData<LevelData>().CurrentLevel.Get();
}

const FightDayCfg* DailyChallengeManager::GetCfgByDifficulty(Difficulty difficulty) {
    for (const FightDayCfg& row : AllRows<FightDayCfg>())
        if (row.Difficulty == int(difficulty)) return &row;
    return nullptr;
}

// Throws instead of returning null, so callers can use the row without a check.
const FightDayCfg& DailyChallengeManager::GetCurDifficultyCfg() {
    const FightDayCfg* row = GetCfgByDifficulty(Difficulty::Normal);
    if (!row) throw std::out_of_range("FightDay has no row of difficulty 1");
    return *row;
}

// Attempts in hand come before the purchase limit, so a player who has used up the purchases can
// still play what is left. Only with no attempt and BuyTimes at the limit is the day over.
DailyChallengeState DailyChallengeManager::GetChallengeState() {
    if (Today().ChallengeTimes >= 1) return DailyChallengeState::Challengeable;
    return Today().BuyTimes < Config::ExtraDailyChallengTimes ? DailyChallengeState::Purchasable
                                                              : DailyChallengeState::UnChallengeable;
}

bool DailyChallengeManager::Challenge() {
    if (GetChallengeState() != DailyChallengeState::Challengeable) return false;
    // Spending is the last step that can fail, so the attempt is taken only once the tickets are
    // paid. The event follows both counters, so its listeners read the new values.
    if (!SimDataManager::Ins().TrySpend(GameConfig::ItemId::Ticket, Config::TicketCost,
                                        TAEvents::NewResChangeReason::DailyChallengeConsume))
        return false;
    Today().ChallengeTimes = Today().ChallengeTimes - 1;
    ++GetData<PlayerDB>().DailyChallengeTimes;
    ZaveDedi::EventMgr().Send(EventConfig::OnDailyChallenge);
    return true;
}

// Purchases with items and with ads both come through here and share one daily limit. The limit
// isn't checked here; GetChallengeState applies it.
void DailyChallengeManager::AddAttempt() {
    ++Today().ChallengeTimes;
    ++Today().BuyTimes;
}

TaskBoxState DailyChallengeManager::GetBoxState(size_t index) {
    const std::vector<int>& taken = Today().BoxRewardList;
    // A box beyond the end of the saved list counts as not taken. With a threshold of 10, a score
    // of 9 is Deficiency and 10 is Available.
    if (index < taken.size() && taken[index] == 1) return TaskBoxState::Opened;
    return Today().Score < GetCurDifficultyCfg().RewardWave[index] ? TaskBoxState::Deficiency : TaskBoxState::Available;
}

RewardMap DailyChallengeManager::GetBoxReward(size_t index) {
    return DropBag::Of(GetCurDifficultyCfg().Reward[index]).Roll();
}

// The list is too short if it was saved when the table had fewer boxes.
void DailyChallengeManager::MarkBoxTaken(size_t index) {
    std::vector<int>& taken = Today().BoxRewardList.Edit();
    // Never shortens the list. Marking index 2 in a list of two entries makes it three long, and
    // any entry added in between is 0, which means not taken.
    taken.resize(std::max(taken.size(), index + 1));
    taken[index] = 1;
    CityEntries::Refresh("FightDay");
}

BtnState DailyChallengeManager::CheckDailyChallengeState() {
    if (!IsUnlocked()) return BtnState::Lock;
    return IsShowShopRedDot() ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

BtnState DailyChallengeManager::CheckChallengBtnState() {
    const BtnState daily = CheckDailyChallengeState();
    const bool isPastWarsDue = PastWarsManager::CheckCurState() == BtnState::ShowRedPonit;
    // The daily state wins unless it is HideRedPoint. A locked daily challenge therefore stays
    // locked here, even when a past wars reward is waiting.
    return daily == BtnState::HideRedPoint && isPastWarsDue ? BtnState::ShowRedPonit : daily;
}

}   // namespace game
