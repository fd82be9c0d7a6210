#include "features/chess/ChessManager.h"

#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "features/chess/ChessWindow.h"
#include "features/chess/SelectAreaWindow.h"
#include "features/level/MainLevelWindow.h"
#include "features/level/SettlementRules.h"
#include "features/system/mail/MailManager.h"
#include "framework/ZaveDedi.h"
#include "framework/language/Text.h"
#include "framework/scene/BaseScene.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "framework/window/WaittingWindow.h"
#include "net/ServiceManager.h"
#include "tables/AutoChessRewardCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/DropBag.h"

#include <algorithm>

namespace game {

using engine::Task;

namespace {

ChessService& Service() { return *ServiceManager::Ins().GetService<ChessService>(); }

// Logs a failure and returns false. After a success, awaiting the request again gives its result at once.
template <class Reply>
Task<bool> Succeeds(Task<Reply>& request) {
    try {
        co_await request;
        co_return true;
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error, error.what());
        co_return false;
    }
}

// The same behind the waiting window, with a tip on failure.
template <class Reply>
Task<bool> LetPlayerWait(Task<Reply>& request) {
    ShowWindow<WaittingPresenter>();
    const bool isAnswered = co_await Succeeds(request);
    HideWindow<WaittingPresenter>();
    if (!isAnswered) SimTools::ShowStringTipHud("Tips_network_error_1");
    co_return isAnswered;
}

bool IsCity(const BaseScene* scene) { return scene && scene->Type() == SceneType::SimScene; }

Task<> IgnoreResult(Task<bool> task) { co_await task; }

// The area's position in the list, from 1; 0 if it isn't in it.
int PlaceOfArea(const std::vector<ChessAreaRankItem>& areas, int areaId) {
    for (size_t place = areas.size(); place > 0; --place)
        if (areas[place - 1].area == areaId) return int(place);
    return 0;
}

void MailReward(EChessRankType group, int place) {
    for (const AutoChessRewardCfg& band : AllRows<AutoChessRewardCfg>()) {
        if (band.Group != int(group) || !ChessManager::IsInBand(band, place)) continue;
        std::vector<Mail::Item> items;
        for (const auto& [id, count] : DropBag::Of(band.Reward).Roll()) items.push_back({id, count});
        return MailManager::Ins().CreateLocalMailFromID(band.EmailID, std::move(items), {std::to_string(place)});
    }
}

}   // namespace

void ChessManager::Init() {
    auto& unpaid = GetData<ChessData>().UnpaidGames;
    if (std::ranges::count(unpaid.Get(), 0, &UnpaidChessGame::Rank) == 0) return;
    for (UnpaidChessGame& game : unpaid.Edit())   // of an old save
        if (game.Rank == 0)
            game = SettlementRules::FinishChessGame(battle::EBattleState(game.State), game.Place, game.CheckTime);
}

void ChessManager::EnterScene(BaseScene* scene) { Spawn(_life, CountAndSettle(IsCity(scene))); }

const AutoChessSeasonCfg* ChessManager::FindCurrentSeasonCfg() { return _calendar.FindRunning(); }

bool ChessManager::IsInBand(const AutoChessRewardCfg& band, int place) {
    return band.Rank.size() == 2 && band.Rank[0] <= place && place <= band.Rank[1];
}

Task<bool> ChessManager::CheckAndEnterChess() {
    RefreshSeasonCfg();
    if (!CurrentSeasonCfg) {
        SimTools::ShowStringTipHud(Tip{.Content = Text("不在赛季期间")});
        co_return false;
    }
    if (Joined().Standing() == SeasonStanding::Settled) LeaveSeason();
    Joined().Join();
    if (GetData<ChessData>().CurArenaId >= 1) {
        ShowWindow<ChessPresenter>();
        co_return false;
    }

    Task<int> request = Service().GetArea();
    const bool isAnswered = co_await LetPlayerWait(request);
    if (!isAnswered) co_return false;
    const int proposed = co_await request;
    ShowWindow<ChessPresenter>();
    ShowWindow<SelectAreaPresenter>(proposed);
    co_return true;
}

void ChessManager::EnterChess() { Spawn(_life, IgnoreResult(CheckAndEnterChess())); }

Task<bool> ChessManager::ChooseArea(int areaId) {
    Task<> request = Service().SetArea(areaId);
    const bool isAccepted = co_await LetPlayerWait(request);
    if (isAccepted) GetData<ChessData>().CurArenaId = areaId;
    co_return isAccepted;
}

Task<std::optional<ChessService::RankList>> ChessManager::FetchBoards() {
    const AutoChessSeasonCfg* season = FindCurrentSeasonCfg();
    if (!season) co_return std::nullopt;
    Task<ChessService::RankList> request = Service().GetRankList(ChessCalendar::StartOf(*season));
    const bool isAnswered = co_await LetPlayerWait(request);
    if (!isAnswered) co_return std::nullopt;
    const ChessService::RankList boards = co_await request;
    co_return boards;
}

bool ChessManager::ShouldSeasonSettlement() { return Joined().Standing() == SeasonStanding::Over; }

const AutoChessSeasonCfg* ChessManager::FindNextCloseSeasonCfg() { return _calendar.FindRunningOrNext(); }

const AutoChessSeasonCfg* ChessManager::FindPrevCloseSeasonCfg() { return _calendar.FindLastStarted(); }

JoinedSeason ChessManager::Joined() { return _calendar.JoinedBy(GetData<ChessData>()); }

void ChessManager::LeaveSeason() {
    Joined().Leave();
    GetData<ChessData>().CurArenaId = 0;
    GetData<ChessData>().TotalPoint = 0;
}

// Must not wait in between, so that the mails and the cleared season are saved together.
void ChessManager::Settle(const ChessService::RankList& boards) {
    const int areaPlace = PlaceOfArea(boards.area_rank_list, GetData<ChessData>().CurArenaId);
    LeaveSeason();
    GetData<PlayerDB>().AutoChessCupNum = 0;
    if (boards.rank < 1) return;
    MailReward(EChessRankType::Area, boards.rank);
    MailReward(EChessRankType::Global, areaPlace);
}

// If the server fails, nothing changes and the next scene entry tries again.
Task<> ChessManager::CheckAndSettleSeason() {
    if (_isSettling || !ShouldSeasonSettlement()) co_return;
    const auto* joined = FindRow<AutoChessSeasonCfg>(GetData<ChessData>().JoinSeasonID);
    if (!joined) {
        Settle({});
        co_return;
    }

    _isSettling = true;
    Task<ChessService::RankList> request = Service().GetRankList(ChessCalendar::StartOf(*joined));
    const bool isAnswered = co_await Succeeds(request);
    _isSettling = false;
    if (!isAnswered) co_return;
    const ChessService::RankList boards = co_await request;
    Settle(boards);
    co_await MailManager::Ins().RefreshMailList();   // for the mailbox's red dot
}

// A season is settled only when the server has counted all the player's games of it.
Task<> ChessManager::CountAndSettle(bool isInCity) {
    bool hasNewResult = false;
    if (isInCity) hasNewResult = co_await CountUnpaidGames();
    if (std::ranges::count(GetData<ChessData>().UnpaidGames.Get(), false, &UnpaidChessGame::IsCounted) > 0) co_return;
    co_await CheckAndSettleSeason();
    if (hasNewResult) co_await ShowResult();
}

// The settlement can't be closed until the server has counted the game. So those that the player left before that are
// counted first. Returns whether there were any.
Task<bool> ChessManager::CountUnpaidGames() {
    const std::vector<UnpaidChessGame> games = GetData<ChessData>().UnpaidGames.Get();
    bool hasCounted = false;
    for (const UnpaidChessGame& game : games) {
        if (game.IsCounted) continue;
        hasCounted = co_await SettlementRules::ReportChessGame(game);
        if (!hasCounted) break;
    }
    co_return hasCounted;
}

// Opens the settlement of a game when nothing else is open in the city.
Task<> ChessManager::ShowResult() {
    // The Battle tab is closed while a ship sails out.
    const auto isBusy = [] { return !GetWindow<MainLevelPresenter>() || !ZaveDedi::UIMgr().IsOnlyCityView(); };
    const auto isInCity = [] { return IsCity(ZaveDedi::SceneMgr().CurScene()); };
    while (isInCity() && isBusy()) co_await engine::NextFrame();
    if (isInCity()) FuncPushManager::Ins().PopViews();
}

}   // namespace game
