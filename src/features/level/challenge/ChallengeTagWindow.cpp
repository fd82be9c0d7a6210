/*
 * Runs a hub with two cards, each leading to one challenge mode, and registers the whole feature
 * with the game. RefreshTagBtnState reads the states and counts from the managers and the daily
 * data and pushes them into the view, on every Open and on each BattleActivityUpdate event. Taps
 * go the other way, from the view to the presenter, which checks the unlock and then swaps the
 * mode windows. The rewards and lock texts of the cards are filled in once, when the view is
 * created.
 */
#include "features/level/challenge/ChallengeTagWindow.h"

#include "data/DataManager.h"
#include "data/blocks/DailyChallengeData.h"
#include "data/save/LocalDataManager.h"
#include "features/level/challenge/DailyChallengeManager.h"
#include "features/level/challenge/DailyChallengeWindow.h"
#include "features/level/challenge/PastWarsManager.h"
#include "features/level/challenge/PastWarsWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

using engine::UiComponent;

namespace {

constexpr const char *dailyCard = "content/com_challenge", *pastWarsCard = "content/com_pastwars";

// Rewards are read group by group, as pairs of item id and count, until a group has fewer than two
// numbers. Groups {5, 10} and {7, 1} followed by an empty one give two labels.
void FillCard(UiComponent& card, PlayerSystemUnlock system, std::string_view rewardsKey) {
    SystemUnlockManager& unlocks = SystemUnlockManager::Ins();
    SystemUnlockStruct missing;
    // The result of the check is ignored: only what it writes to missing is needed, for the lock
    // text.
    unlocks.CheckSystemUnlock(system, &missing);
    card.Get("text_lock").SetTitle(unlocks.SystemUnlockHud(missing, false, false));
    auto& list = card.Get<engine::List>("reward_list");
    for (size_t group = 0;; ++group) {
        const std::vector<int> reward = DataManager::GlobalInts(rewardsKey, group);
        if (reward.size() < 2) break;
        RewardTools::SetRewardLabel(list.TakeItem(), RewardTools::GetRewardShowById(reward[0], reward[1]), true);
    }
}

// The number of the state is used directly as the page of the "state" controller, so the order of
// BtnState has to match the pages in the layout.
void SetState(UiComponent& card, BtnState state) {
    card.GetController("state").SetIndex(int(state));
    card.Get<UiComponent>("btn_enter").GetController("reddot").SetIndex(state == BtnState::ShowRedPonit);
}

}   // namespace

void ChallengeTagPresenter::OnCreated() {
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::BattleActivityUpdate, [this] { RefreshTagBtnState(); }));
}

// The cards are refreshed even if a mode covers them at once. An empty mode equals neither value,
// and VirusHome has no branch, so both leave just the hub.
void ChallengeTagPresenter::Open(std::optional<ChallengeView> mode) {
    RefreshTagBtnState();
    if (mode == ChallengeView::FightDay) EnterDailyChallenge();
    if (mode == ChallengeView::PastWars) EnterPastWars();
}

void ChallengeTagPresenter::RefreshTagBtnState() {
    View().SetStates(DailyChallengeManager::CheckDailyChallengeState(), PastWarsManager::CheckCurState());
    View().SetCounts(GetData<DailyChallengeData>().ChallengeTimes, PastWarsManager::CountPassedStages());
}

void ChallengeTagPresenter::EnterDailyChallenge() {
    if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::FightDay)) return;
    // The other mode is hidden first, so the two mode windows don't lie on top of each other. If
    // the unlock check fails, neither window is touched.
    HideWindow<PastWarsPresenter>();
    ShowWindow<DailyChallengePresenter>();
}

void ChallengeTagPresenter::EnterPastWars() {
    if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::FightPastChallenge)) return;
    HideWindow<DailyChallengePresenter>();
    ShowWindow<PastWarsPresenter>(true);
}

void ChallengeTagView::OfferToGuide() {
    CommonTools::AddGuideButton("ChallengeTag", "GetDailyBtnGuide", "OnDailyBtnClickGuide",
                                engine::Format("{0}/btn_enter", dailyCard));
    CommonTools::AddGuideButton("ChallengeTag", "GetPastWarBtnGuide", "OnPastWarBtnClickGuide",
                                engine::Format("{0}/btn_enter", pastWarsCard));
}

void ChallengeTagView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    auto &daily = Part<UiComponent>(dailyCard), &pastWars = Part<UiComponent>(pastWarsCard);
    FillCard(daily, PlayerSystemUnlock::FightDay, "DailyFightReward");
    FillCard(pastWars, PlayerSystemUnlock::FightPastChallenge, "PastWarsReward");
    OnClick(daily.Get("btn_enter"), &ChallengeTagPresenter::EnterDailyChallenge);
    OnClick(pastWars.Get("btn_enter"), &ChallengeTagPresenter::EnterPastWars);
}

void ChallengeTagView::OnUpdate(float) { Part<UiComponent>(dailyCard).Get("text_time").SetTitle(DailyRefreshText()); }

void ChallengeTagView::SetStates(BtnState daily, BtnState pastWars) {
    SetState(Part<UiComponent>(dailyCard), daily);
    SetState(Part<UiComponent>(pastWarsCard), pastWars);
}

// Both cards use the same text field, but with opposite meanings: the daily one counts down the
// attempts left, the other counts up the stages passed.
void ChallengeTagView::SetCounts(int attemptsLeft, int stagesPassed) {
    constexpr std::string_view count = "text_challengeTimes";
    Part<UiComponent>(dailyCard).Get(count).SetTitle(Text("Common_LeftTime") + std::to_string(attemptsLeft));
    Part<UiComponent>(pastWarsCard).Get(count).SetTitle(Text("FightPastChallenge_11") + std::to_string(stagesPassed));
}

void RegisterChallenges() {
    GameModuleManager::Register<DailyChallengeManager>();
    GameModuleManager::Register<PastWarsManager>();
    TimeManager::Ins().AddStep(DailyStep::Player, [](const NewDay&) { DailyChallengeManager::ResetData(); });

    UIManager::Register<ChallengeTagPresenter>();
    UIManager::Register<DailyChallengePresenter>();
    UIManager::Register<PastWarsPresenter>();
    MainTabs::CloseOnTabTap<ChallengeTagPresenter>();
    // It has no button, but can be opened by name like any other feature.
    CityEntries::Register({.Id = "FightDay",
                           .Open = [](engine::Args) { ShowWindow<ChallengeTagPresenter>(); },
                           .IsShown = [] { return false; }});
    // These are static and called here, so the guide knows its targets before any of the windows
    // has been created.
    ChallengeTagView::OfferToGuide();
    DailyChallengeView::OfferToGuide();
    PastWarsView::OfferToGuide();
}

}   // namespace game
