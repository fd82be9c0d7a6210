/*
 * Gathers one analytics record about a finished auto-chess game and sends it in a single call. The
 * player's own figures come from the saved data and the settled result, the opponents' from the
 * battle. Several lists are flat rows of integers, so their meaning depends on the order in which
 * the helpers append.
 */
#include "features/level/AutoChessReport.h"

#include "battle/flow/MainBattle.h"
#include "battle/flow/SideWaveSystems.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "net/sdk/TASDK.h"
#include "tables/AutoChessRankCfg.h"

namespace game {
namespace {

// Added to a place, to distinguish it from the turns in the same list.
constexpr int placeMark = 1000;

void AddHeros(std::vector<int>& list, const battle::Opponent& side) {
    // Two numbers for each hero: heroes 12 at level 3 and 15 at level 1 add 12, 3, 15, 1.
    for (const auto& hero : side.DressHeros) list.insert(list.end(), {hero->Cid, hero->Lv});
}

void AddOpponent(TAParams::AutoChessResult& report, const battle::BattleContext& context,
                 const battle::Opponent& opponent, int place) {
    report.AiPara_list.insert(report.AiPara_list.end(), {place, opponent.AiLuckLevel, opponent.LevelUp});
    report.Ai_hero_list.push_back(place);
    // The hero pairs follow the place, so an opponent with two heroes takes five numbers here.
    AddHeros(report.Ai_hero_list, opponent);
    const battle::LineUp captains = opponent.GetHeroDataByCampType(battle::HeroCamp::Captain);
    // An opponent without a captain gets 0, which keeps this list in pairs.
    report.Ai_captain_list.insert(report.Ai_captain_list.end(), {place, captains.empty() ? 0 : captains[0]->Cid});
    // Third place is written as 1003 and its turns follow it. This stays readable only while turn
    // numbers are below the mark.
    report.Ai_captain_skill_turn.push_back(place + placeMark);
    for (const int turn : context.PlayerCaptainSkill.Get(opponent.InsID)) report.Ai_captain_skill_turn.push_back(turn);
}

}   // namespace

void AutoChessResultTA(battle::MainBattle& battle, const SettlementRules::AutoChessResult& result) {
    const PlayerDB& player = GetData<PlayerDB>();
    battle::BattleContext& context = battle.Context;
    TAParams::AutoChessResult report;
    report.autochess_count = player.AutoChessPlayTimes;
    report.autochess_result = result.Place;
    report.autochess_cup = player.AutoChessCupNum;
    report.autochess_score = result.Score;
    report.double_score_time = player.ChessVipCount;
    // The result may carry no rank, which is reported as 0.
    report.autochess_id = result.Rank ? result.Rank->ID : 0;
    AddHeros(report.player_hero, context.PlayerData);
    report.player_captain_skill_turn = context.PlayerCaptainSkill.Get(context.PlayerData.InsID);

    const std::vector<battle::Opponent*> opponents = context.Opponents.GetOpponents();
    // Places are keyed by InsID, so the order of the opponents doesn't matter for the lookup.
    const auto places = SettlementRules::CalAutoChessRank(context.PlayerData, opponents);
    for (const battle::Opponent* opponent : opponents)
        AddOpponent(report, context, *opponent, places.Get(opponent->InsID));
    for (const int seconds : battle.HeroWaves().WaveDuationList) {
        report.autochess_time += seconds;
        // The size before the push gives the wave number, so the first wave is 1.
        report.fight_wave_time.push_back({int(report.fight_wave_time.size()) + 1, seconds});
    }
    for (const auto& [id, count] : result.Rewards) report.rank_reward.push_back({"item", id, count});
    TASDK::Ins().Track(TAEvents::AutoChessResult, report);
}

}   // namespace game
