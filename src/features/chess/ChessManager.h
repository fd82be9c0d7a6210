#pragma once

#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "features/ladder/SeasonCalendar.h"
#include "framework/manager/BaseManager.h"
#include "net/ChessService.h"
#include "tables/AutoChessSeasonCfg.h"

#include <optional>

namespace game {

struct AutoChessRewardCfg;

// The server identifies a chess season by its start.
using ChessCalendar = SeasonCalendar<AutoChessSeasonCfg>;

// Auto-chess outside the battle. It knows the running chess season, lets the player join it with an area, and mails his
// rewards at the first scene entry after its end. The player's standing is in ChessData.
class ChessManager final : public BaseManager<ChessManager> {
public:
    void Init() override;
    void EnterScene(BaseScene* scene) override;

    // Looks up the running season for the windows, which go on showing it when it ends meanwhile.
    void RefreshSeasonCfg() { CurrentSeasonCfg = FindCurrentSeasonCfg(); }
    const AutoChessSeasonCfg* CurrentSeasonCfg = nullptr;
    static int64_t GetSeasonEndTimestamp(const AutoChessSeasonCfg& season) { return ChessCalendar::EndOf(season); }

    const AutoChessSeasonCfg* FindCurrentSeasonCfg();   // null outside a season

    static bool IsInBand(const AutoChessRewardCfg& band, int place);

    // Opens the chess window. If the player has no area in this season, it also opens the choice of one and returns
    // true.
    engine::Task<bool> CheckAndEnterChess();
    void EnterChess();   // the same, for callers that don't wait

    // These two show the waiting window meanwhile, and a tip if they fail.
    static engine::Task<bool> ChooseArea(int areaId);
    engine::Task<std::optional<ChessService::RankList>> FetchBoards();   // nothing outside a season

    bool ShouldSeasonSettlement();

    // Nothing in the game calls these yet.
    bool IsDuringSeason() { return FindCurrentSeasonCfg() != nullptr; }
    // These return null if there is no such season.
    const AutoChessSeasonCfg* FindNextCloseSeasonCfg();   // the running one, or else the next to begin
    const AutoChessSeasonCfg* FindPrevCloseSeasonCfg();   // the last one that has begun

private:
    JoinedSeason Joined();
    void LeaveSeason();
    void Settle(const ChessService::RankList& boards);
    engine::Task<> CountAndSettle(bool isInCity);
    engine::Task<> CheckAndSettleSeason();
    static engine::Task<bool> CountUnpaidGames();
    static engine::Task<> ShowResult();

    ChessCalendar _calendar;
    bool _isSettling = false;
    engine::Life _life;
};

// The two leaderboards, and the AutoChessRewardCfg::Group of their rewards.
enum class EChessRankType { Area = 1, Global = 2 };

}   // namespace game
