/*
 * Takes the player from the search for opponents to the start of an auto-chess battle. The match
 * window repeats the request until a lobby arrives, hands it to the loading window and closes. The
 * loading window lists the player with the opponents, runs a bar for each and then loads the
 * battle scene. The bars follow random timings and measure no real loading, which begins only
 * after they are full. Both windows run their steps as tasks tied to the open window.
 */
#include "features/chess/ChessMatchWindows.h"

#include "battle/XScene.h"
#include "battle/view/ViewTools.h"
#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Random.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/chess/ChessAreas.h"
#include "features/chess/ChessWindow.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "tables/HatchMonsterTypeCfg.h"

namespace game {

using engine::Task;
using engine::UiComponent;
using Lobby = std::vector<OpponentMatchData>;

namespace {

constexpr float shortestSearchSeconds = 2, longestSearchSeconds = 5;
constexpr int retryMs = 3000, partingMs = 500;

// Returns nothing if the server failed.
Task<std::optional<Lobby>> AskServer() {
    // An empty result means failure and leads to another attempt. An empty lobby counts as an
    // answer and ends the search.
    try {
        Lobby opponents = co_await MatchDataManager::Ins().ChessMatchServerData();
        co_return opponents;
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error, error.what());
        co_return std::nullopt;
    }
}

// One attempt. It takes at least a few seconds, even if the server answers sooner.
Task<std::optional<Lobby>> SearchOnce() {
    // The request is made before the delay, so the two overlap and the longer one decides. With a
    // wait of 3 s, an answer after 1 s is held until 3 s, and one after 4 s comes through at 4 s.
    Task<std::optional<Lobby>> request = AskServer();
    const int leastMs = int(engine::SharedRandom().Range(shortestSearchSeconds, longestSearchSeconds) * 1000);
    co_await engine::Delay(leastMs);
    std::optional<Lobby> opponents = co_await request;
    co_return opponents;
}

// Gives the player the same form as an opponent, so that SetView can fill all rows alike.
OpponentMatchData OwnEntry() {
    const PlayerDB& player = GetData<PlayerDB>();
    OpponentMatchData entry;
    entry.icon = player.AvatarID;
    entry.frame = player.AvatarFrameID;
    entry.uname = PlayerManager::Ins().GetPlayerName();
    entry.auto_chess_cup = player.AutoChessCupNum;
    entry.area = GetData<ChessData>().CurArenaId;
    entry.isSelf = true;
    return entry;
}

// A loading bar moves three times. Each move begins a random time after the previous one began.
struct BarMove {
    int LeastWaitMs, EndWaitMs;
    int LeastPercent, EndPercent;
    float LeastSeconds, MostSeconds;
};
// The percent ranges rise without overlapping, so a bar doesn't move back. The waits add up to
// between 3 and 12 s, and the last move adds 1 to 1.5 s.
constexpr BarMove barMoves[] = {
    {0, 3000, 20, 50, 0, 1}, {1000, 4000, 70, 98, 0.5f, 3}, {2000, 5000, 100, 101, 1, 1.5f}};

}   // namespace

// Until the flag is set again, closing the window counts as turning back and drops the match data.
void ChessMatchPresenter::Open() {
    _isDeparting = false;
    View().SetSearching();
    MatchDataManager::Ins().RefreshHatchMonsterType();
    Spawn(_openLife, RequestMatchData());
}

// Otherwise the next ladder battle would take its opponent from this lobby. A request that is still running is
// cancelled with the window's tasks.
void ChessMatchPresenter::OnClosed() {
    if (!_isDeparting) MatchDataManager::Ins().Clear();
    // "Turn back" covers the button that begins a search, and players tap twice.
    if (auto* home = GetWindow<ChessPresenter>()) home->View().HoldTaps(0.5f);
}

Task<> ChessMatchPresenter::RequestMatchData() {
    std::optional<Lobby> opponents = co_await SearchOnce();
    while (!opponents) {
        // A failed attempt has already lasted at least 2 s, so requests start at least 5 s apart.
        co_await engine::Delay(retryMs);
        opponents = co_await SearchOnce();
    }
    View().SetMatchSuccess();
    co_await engine::Delay(partingMs);
    // Must come before Close(), or OnClosed would clear the match data. It comes after the delay,
    // so that closing the window during the pause still counts as turning back.
    _isDeparting = true;
    ShowWindow<ChessLoadingPresenter>(*opponents);
    Close();
}

void ChessMatchView::SetSearching() {
    Content()->GetController("found").SetIndex(0);
    Part("title_loading").SetTitle(Text("R7_Match_Tip1"));
}

void ChessMatchView::SetMatchSuccess() {
    Content()->GetController("found").SetIndex(1);
    Part("title_loading").SetTitle(Text("PVP_10"));
    Content()->GetTransition("found").Play();
    SoundManager::Ins().Play("ShipAhoy");
}

void ChessLoadingPresenter::Open(Lobby opponents) {
    Lobby participants = std::move(opponents);
    // The player takes row 0, so 7 opponents make 8 rows. SetView must create them before
    // LoadAndStart is spawned, because the bars find their rows by index.
    participants.insert(participants.begin(), OwnEntry());
    View().SetView(participants);
    if (const HatchMonsterTypeCfg* type = MatchDataManager::Ins().HatchMonsterType) View().SetSpawnInfo(*type);
    Spawn(_openLife, LoadAndStart(int(participants.size())));
}

// Every row has its own task with its own random timing, and the battle waits for the slowest of
// them.
Task<> ChessLoadingPresenter::LoadAndStart(int participants) {
    std::vector<Task<>> bars;
    for (int row = 0; row < participants; ++row) bars.push_back(FillBar(row));
    Task<> all = engine::All(std::move(bars));
    co_await all;
    co_await engine::Delay(partingMs);
    ZaveDedi::SceneMgr().LoadScene<battle::XScene>({battle::CombatType::AutoChess});
}

Task<> ChessLoadingPresenter::FillBar(int row) {
    engine::Rng& random = engine::SharedRandom();
    engine::Completion<> lastMove;
    for (const BarMove& move : barMoves) {
        co_await engine::Delay(random.Range(move.LeastWaitMs, move.EndWaitMs));
        const int percent = random.Range(move.LeastPercent, move.EndPercent);
        // A move may last 3 s while the next can begin after 2 s, so a new one may start before
        // the old one ends. Only the last is awaited, since it is the one that brings the bar to
        // its end.
        lastMove = View().MoveBar(row, percent, random.Range(move.LeastSeconds, move.MostSeconds));
    }
    co_await lastMove;
    View().SetReady(row);
}

void ChessLoadingView::SetView(const Lobby& participants) {
    auto& list = Part<engine::List>("lobby/list_player");
    list.ReturnAll();
    for (const OpponentMatchData& participant : participants) {
        UiComponent& row = list.TakeItem();
        row.Get("name").SetTitle(participant.uname);
        row.Get("area").SetTitle(ChessAreas::NameOf(participant.area));
        row.Get("area_icon").SetIcon(ChessAreas::IconOf(participant.area));
        row.Get("cup").SetTitle(std::to_string(participant.auto_chess_cup));
        row.GetController("is_self").SetIndex(participant.isSelf);
        battle::PlayerBadge::OfIcons(participant.icon, participant.frame).ShowOn(row.Get<UiComponent>("avatar"));
        auto& bar = row.Get<engine::ProgressBar>("pb");
        // Rows are returned to the list and taken again, so the value and the "full" state that
        // SetReady left must be reset.
        bar.SetValue(0);
        bar.GetController("full").SetIndex(0);
    }
}

void ChessLoadingView::SetSpawnInfo(const HatchMonsterTypeCfg& type) {
    Part("lobby/spawn_loader").SetIcon(PathDF::Common + type.HatchMonsterTypePic);
    Part("lobby/spawn_desc").SetTitle(Text(type.HatchMonsterTypeText));
}

engine::Completion<> ChessLoadingView::MoveBar(int row, int percent, float seconds) {
    return Row(row).Get<engine::ProgressBar>("pb").TweenValue(percent, seconds);
}

void ChessLoadingView::SetReady(int row) {
    auto& bar = Row(row).Get<UiComponent>("pb");
    bar.GetController("full").SetIndex(1);
    bar.GetTransition("ready").Play();
    SoundManager::Ins().Play("Pop");
}

// The index is the participant's place in the lobby given to SetView, so it is valid only after
// that call and below the number of participants.
UiComponent& ChessLoadingView::Row(int index) const {
    return static_cast<UiComponent&>(*Part<engine::List>("lobby/list_player").ItemAt(index));
}

}   // namespace game
