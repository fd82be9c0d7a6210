/*
 * Plays the game from outside in steps of a tenth of a second: waits poll a condition, and taps go
 * to places that the screen helpers find. Each Press ends in Settle, which clears pop-ups, follows
 * the tutorial and plays out battles. A battle is therefore fought inside the Press that started
 * it, and callers notice it by Battles having grown. The flags _isArriving and _isBackFromBattle
 * tell the window listener where to note a pop-up, and Settle lowers them once the city rests. A
 * wait that outlasts its limit throws Stuck.
 */
#include "support/daily/DailyPlayer.h"

#include "app/MainScene.h"
#include "battle/core/BattleContext.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Random.h"
#include "engine/ui/UiPath.h"
#include "features/level/SettlementRules.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "support/ScriptedPlayer.h"
#include "support/daily/Screen.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/popups/FuncPushManager.h"

using namespace game;
using namespace std::chrono_literals;
using engine::Clock;
using screen::IsOpen;

namespace {

constexpr double Patience = 120, LongestBattle = 30 * 60, QuietSeconds = 0.6;
constexpr int MostRepeats = 200;
constexpr int CaptainLevelStep = 130;

// Windows that come unasked, and the part that makes each go. The tutorial's own are left to GuideDriver.
constexpr std::string_view WaysOn[] = {
    "Announcement/btn_close", "SeniorReward/action",   "RewardPop/btn_mask",      "BoxReward/loader_bg",
    "ShopPop/loader_bg",      "CheckIn/btn_submit",    "FirstRecharge/btn_close", "GiftPackPush/btn_close",
    "MonthCard/btn_close",    "AdMonthCard/btn_close", "SeasonSettlement/light",  "SeasonRankReset/click_mask",
    "SeasonRankReset/mask",   "SelectArea/btn_sure",   "FuncUnlock/mask",         "ProsperityUpgrade/btn_mask"};

// The windows that are noted down as greetings. Others in WaysOn, such as RewardPop, are tapped
// away without a note.
constexpr std::string_view PopUps[] = {"FuncUnlock",    "ProsperityUpgrade", "CheckIn",
                                       "FirstRecharge", "MonthCard",         "AdMonthCard",
                                       "GiftPackPush",  "Announcement",      "SeasonSettlement"};

// While one of these is open, the game is on its way somewhere.
constexpr std::string_view Passing[] = {"Guide",          "GuideBg", "Story",      "ChapterInterlude", "Waitting",
                                        "SearchOpponent", "Match",   "ChessMatch", "ChessLoading"};

// Tried in this order on each window, so btn_done wins where btn_close could be tapped as well.
constexpr std::string_view Exits[] = {"btn_done", "btn_close", "btn_return", "button_return", "btn_back", "btn_ok"};

bool IsFighting() { return battle::CurrentBattle() && battle::CurrentBattle()->InBattle(); }

int PlaceInLobby() {
    battle::BattleContext& lobby = battle::CurrentBattle()->Context;
    return SettlementRules::CalAutoChessRank(lobby.PlayerData, lobby.Opponents.GetOpponents())
        .Get(lobby.PlayerData.InsID);
}

bool IsCityQuiet() {
    // This counts as rest so that the Press which opened the payment window returns, and its
    // caller can tap the buy button.
    if (IsOpen("KitPay")) return true;   // the game waits for him to pay
    return ZaveDedi::SceneMgr().GetCurScene<MainScene>() && !FuncPushManager::Ins().IsRunning() && IsOpen("MainTag") &&
           std::ranges::none_of(Passing, IsOpen);
}

}   // namespace

DailyPlayer::DailyPlayer(std::filesystem::path device, int64_t moment, uint64_t seed)
    : GuideDriver(std::move(device)), _seed(seed) {
    // Seed and clock are set before Await steps the game, so what happens in those steps already
    // depends on them.
    engine::SeedRun(seed);
    Clock::SetDeviceNow(moment);
    Await("the start", [] { return engine::Host::Ins().Get<SceneManager>() != nullptr; });
    WatchPopUps();
}

void DailyPlayer::Settle() {
    double start = Clock::UnscaledTime(), lastBusy = start;
    // Ends after 0.6 s without a busy moment. If the last one was at 10.0, the loop ends at the
    // first step from 10.6 on, and a pop-up at 10.4 starts the count again.
    for (; Clock::UnscaledTime() - lastBusy < QuietSeconds; Step(0.1s)) {
        if (IsFighting() && !battle::CurrentBattle()->IsFinished()) {
            Fight();
            // A battle may last far longer than Patience, so the wait for the city starts afresh
            // after it.
            start = Clock::UnscaledTime();
        }
        // Dismiss stands first because it also does the tapping, which has to happen whether or
        // not the city is in view.
        if (Dismiss() || !IsInCity() || !IsCityQuiet()) lastBusy = Clock::UnscaledTime();
        if (Clock::UnscaledTime() - start > Patience) GiveUp("the city to come to rest");
    }
    _isArriving = _isBackFromBattle = false;
}

void DailyPlayer::GoToHarbour() {
    Repeat("the way to the harbour", [this] {
        Settle();
        if (ZaveDedi::UIMgr().IsOnlyCityView() && IsOpen("MainLevel")) return false;
        // At most one window is closed in a round. The tap lets the open windows change, so the
        // list is fetched again after the next Settle instead of being walked further.
        for (const BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows())
            for (const std::string_view exit : Exits)
                if (TryTap(engine::FindPart(*window->View().Content(), exit))) return true;
        // No exit could be tapped. A window without one may stay open, as long as it leaves the
        // challenge button within reach.
        if (IsOpen("MainLevel") && screen::PlaceOf(*screen::Find("MainLevel/btn_challenge"))) return false;
        TryTap(screen::Find("MainTag/btn3"));
        return true;
    });
}

void DailyPlayer::FightOnLadder() {
    const size_t before = Battles.size();
    Press("MainLevel/btn_challenge");
    // Press returns after the battle, since its Settle fights it. An unchanged count means that
    // the tap started none.
    if (Battles.size() == before) GiveUp("a ladder battle");
    GoToHarbour();
}

void DailyPlayer::PlayAutoChess() {
    const size_t before = Battles.size();
    Press("MainTag/btn4");
    Press("Chess/btn_challeng");
    if (Battles.size() == before) GiveUp("a game of auto-chess");
    GoToHarbour();
}

void DailyPlayer::Press(std::string_view path) {
    Await(path, [path] { return screen::Find(path) != nullptr; });
    Press(*screen::Find(path));
}

void DailyPlayer::Press(engine::UiObject& part) {
    // The steps of the wait may destroy the part, so it is held by a Ref and tested in each round.
    // If it is gone, TryTap gets null and the wait runs out.
    const engine::Ref<engine::UiObject> alive(&part);
    Await("a tap on " + part.Name(), [&] {
        if (alive) screen::ScrollTo(part);
        return TryTap(alive.Get());
    });
    Settle();
}

bool DailyPlayer::Enter(std::string_view cityEntry) {
    engine::UiObject* button = GetWindow<CityPresenter>()->GetBtnByName(cityEntry);
    if (!button || CityEntries::StateOf(cityEntry) == BtnState::Lock) return false;
    Press(*button);
    return true;
}

void DailyPlayer::Repeat(std::string_view what, const std::function<bool()>& step) {
    // The step may return true 200 times; the 201st time gives up.
    for (int count = 0; step(); ++count)
        if (count == MostRepeats) GiveUp("the end of " + std::string(what));
}

void DailyPlayer::Await(std::string_view what, const std::function<bool()>& condition) {
    // The condition is tested before the first step, and no step follows once it holds. What it
    // has found is therefore still there for the caller.
    for (const double start = Clock::UnscaledTime(); !condition(); Step(0.1s))
        if (Clock::UnscaledTime() - start > Patience) GiveUp(what);
}

bool DailyPlayer::TryTap(const engine::UiObject* part) {
    const std::optional<engine::Vector2> place = part ? screen::PlaceOf(*part) : std::nullopt;
    if (place) Tap(place->x, place->y);
    return place.has_value();
}

// Returns true while something waits for a tap, even if it doesn't take one yet.
bool DailyPlayer::Dismiss() {
    bool isWaiting = false;
    for (const std::string_view way : WaysOn) {
        const engine::UiObject* part = screen::Find(way);
        if (TryTap(part)) return true;
        isWaiting |= part != nullptr;
    }
    // A pop-up that can't be tapped yet is waited for. With Guide or Story open, the tutorial may
    // be what covers it, so Follow gets its turn below.
    if (isWaiting && !IsOpen("Guide") && !IsOpen("Story")) return true;
    return Follow() || isWaiting;
}

// He keeps his hands off the board while the tutorial speaks, and throughout the battle that it leads.
void DailyPlayer::Fight() {
    const engine::Ref<battle::MainBattle> battle(&Battle());
    // Read once, so that the battle stays led to its end even if the count changes meanwhile.
    const bool isLed = GetData<PlayerDB>().ChallengeTimes <= 1;
    FoughtBattle fought{.IsAutoChess = battle->Context.Type == battle::CombatType::AutoChess,
                        .StartSecond = Clock::UnscaledTime()};
    // Empty while the tutorial has the word. Each new pair of hands takes the next seed, so with
    // _seed at 7 the first gets 8 and the one after an interruption 9, and a run can be repeated.
    std::optional<ScriptedPlayer> hands;
    for (; !battle->IsFinished(); Step(0.1s)) {
        if (Clock::UnscaledTime() - fought.StartSecond > LongestBattle) GiveUp("the end of the battle");
        if (isLed || IsOpen("Guide") || IsOpen("Story")) {
            hands.reset();
            Follow();
        } else if (!hands) {
            PlayStyle style = fought.IsAutoChess ? PlayStyle::SensibleInChess() : PlayStyle::Sensible();
            if (!IsRecorded(CaptainLevelStep)) style.LevelShare = 0;   // its button is still hidden
            hands.emplace(style, ++_seed);
        }
    }
    fought.IsWon = battle->BattleState == battle::EBattleState::Win;
    fought.IsTied = battle->BattleState == battle::EBattleState::Tie;
    // The place is worked out from the live battle, so it is read before the game takes another
    // step.
    if (fought.IsAutoChess) fought.Place = PlaceInLobby();
    Battles.push_back(fought);
    // Raised after the push, because the listener writes to Battles.back() while this is set.
    _isBackFromBattle = true;
}

void DailyPlayer::WatchPopUps() {
    _life.Keep(ZaveDedi::EventMgr().Add(ZKLiteEventConfig::OpenWindow, [this](const UIEventMsg& opened) {
        // Windows that open later come from his own taps and don't count. If the tutorial leads to
        // a battle before the first rest, both flags are up, and the pop-ups go to the battle.
        if (!_isArriving && !_isBackFromBattle) return;
        for (const std::string_view name : PopUps)
            if (ZaveDedi::UIMgr().GetWindowWithName(name) == opened.Presenter)
                (_isBackFromBattle ? Battles.back().PopUps : Greetings).emplace_back(name);
    }));
}

void DailyPlayer::GiveUp(std::string_view what) {
    throw Stuck("waited in vain for " + std::string(what) + "; open: " + screen::OpenWindows());
}
