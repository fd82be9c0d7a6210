/*
 * Settles the cups after a battle and records how it went, as analytics events for the turn and
 * the battle and as an entry in the combat records. CupSettlement leaves its change pending in
 * CupAddNum, and ApplyPendingCups moves it into CupNum. The reports read waves, entities and cards
 * straight from the battle, so they must run while those still exist.
 */
#include "battle/flow/BattleRecords.h"

#include "battle/board/OpponentSystem.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/WaveSystem.h"
#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/LevelData.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/math/Numbers.h"
#include "engine/text/Parse.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PathDF.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "net/sdk/Reporting.h"
#include "tables/ArenaRankCfg.h"
#include "tables/PlayerIconCfg.h"

namespace game::battle {
namespace {

constexpr int milestoneBattle = 4;

int WithMonthCard(int change, EBattleState state) {
    const BattleHooks& card = BattleHooks::Ins();
    // The hooks are asked last in both conditions, so the grant is taken only on a win and the
    // protection only on a defeat that would cost cups. With WinTrophyBonus at a tenth of
    // PERCENT_W, a win of 30 becomes 33.
    if (state == EBattleState::Win && card.TakeExtraCupGrant()) {
        const float bonus = float(change) * float(DataManager::GlobalInt("WinTrophyBonus", 1));
        return change + engine::ToInt(bonus / GameConfig::PERCENT_W);
    }
    return state == EBattleState::Lose && change < 0 && card.TakeFailedCupProtection() ? 0 : change;
}

std::vector<int> IdsAndLevels(const LineUp& heroes) {
    std::vector<int> numbers;
    // Flattens the line-up into pairs: hero 12 at level 3 and hero 15 at level 1 give 12, 3, 15,
    // 1.
    for (const auto& hero : heroes) numbers.insert(numbers.end(), {hero->Cid, hero->Lv});
    return numbers;
}

std::vector<int> CaptainInfo(const MainBattle& battle, ECamp camp) {
    const CaptainEntity* captain = battle.GetCaptainEntity(camp);
    // A side without a captain reports an empty list.
    return captain ? captain->GetCaptainSkillInfo() : std::vector<int>();
}

std::vector<TAParams::RankReward> ResultRewards(EBattleState state) {
    std::vector<TAParams::RankReward> rewards;
    // Every state but Win takes the losing reward, a tie included.
    const char* key = state == EBattleState::Win ? "R7GameWinResultsReward" : "R7GameLoseResultsReward";
    if (const GlobalCfg* rows = DataManager::GlobalCfgs().Get(key))
        for (const auto& row : rows->Num)
            rewards.push_back({"Item", engine::ParseInt(row[0]).value_or(0), engine::ParseInt(row[1]).value_or(0)});
    return rewards;
}

void ReportMilestone(bool isWin) {
    const bool isReported = engine::DevicePreferences().GetInt(PlayerPrefsDefine::LevelAchieved) != 0;
    // Only the battle with exactly this count reports, so a later one does not make up for a
    // missed report.
    if (isReported || GetData<PlayerDB>().ChallengeTimes != milestoneBattle) return;
    FBSDK::LogOnce(PlayerPrefsDefine::LevelAchieved);
    FirebaseSDK::LogLevelEnd("0", isWin);
}

std::vector<int> MonsterList(const MainBattle& battle, ECamp camp) {
    // Asks the player's waves whichever camp is wanted, so in a boss turn both lists hold only the
    // boss id, without a quality.
    if (const BossEntry* boss = battle.Waves(ECamp::Player).BossOfTurn()) return {boss->MonsterID};
    std::vector<int> numbers;
    for (const SpawnMonsterInfo& monster : battle.Waves(camp).SpawnInfos)
        numbers.insert(numbers.end(), {monster.MonsterID, monster.Quality + 1});
    return numbers;
}

template <class Record>
Record TurnResult(const MainBattle& battle) {
    // Holds what both kinds of turn event share, so Record can be any type with these fields.
    // TATurn adds the rest.
    Record record;
    record.round_num = battle.GetCurrTurnNum();
    record.player_captain_level = battle.GetPlayerEntity(ECamp::Player)->CaptainLevel;
    record.opponent_captain_level = battle.GetPlayerEntity(ECamp::Opponent)->CaptainLevel;
    record.player_hero_list = battle.Waves(ECamp::Player).HeroInfos;
    record.opponent_hero_list = battle.Waves(ECamp::Opponent).HeroInfos;
    record.player_monster_list = MonsterList(battle, ECamp::Player);
    record.opponent_monster_list = MonsterList(battle, ECamp::Opponent);
    return record;
}

std::string IconAddress(int iconId) {
    const PlayerIconCfg* icon = FindRow<PlayerIconCfg>(iconId);
    // An unknown icon gives an empty string instead of a bare folder path.
    return icon ? PathDF::Common + icon->Icon : std::string();
}

}   // namespace

int CupSettlement(EBattleState state, int opponentCup) {
    const BattleHooks& season = BattleHooks::Ins();
    // Returns before the pending cups are touched, so an earlier change stays pending.
    if (state == EBattleState::Tie || (season.IsJoinSeason() && !season.CurrentSeasonId())) return 0;

    PlayerDB& player = GetData<PlayerDB>();
    // Has to come first: the rank and the limits below need the up-to-date count, and the new
    // change would otherwise overwrite a pending one.
    ApplyPendingCups();
    const int cups = player.CupNum;
    const ArenaRankCfg& rank = *RankTool::GetMainRank(cups);
    int change = state == EBattleState::Win ? rank.WinTrophy : rank.LoseTrophy;
    // A stronger opponent raises a win and softens a defeat. With 100 cups against 130 and a limit
    // of 10, a win of 30 becomes 40 and a loss of 20 becomes 10.
    if (opponentCup > cups) change += std::min(opponentCup - cups, DataManager::GlobalInt("R7MaxTrophyChange"));

    int total = std::max(cups + WithMonthCard(change, state), 0);
    // In a rank that cannot be dropped, the total stops at the UpRank of the rank below. From 105
    // cups with that bound at 100, a loss of 20 ends at 100.
    if (const ArenaRankCfg* below = RankTool::CalLastRankLevel(cups); below && rank.IsRankDropped == 0)
        total = std::max(total, below->UpRank);
    // Stores the change that is left after the limits, -5 in that case, not the table value.
    player.CupAddNum = total - cups;
    return total - cups;
}

void ApplyPendingCups() {
    PlayerDB& player = GetData<PlayerDB>();
    if (player.CupAddNum == 0) return;
    player.CupNum = std::max(player.CupNum + player.CupAddNum, 0);
    // Cleared so that a second call adds nothing.
    player.CupAddNum = 0;
    // The highest count only ever rises here.
    if (player.CupNum > player.MaxCupNum) player.MaxCupNum = int(player.CupNum);
}

void TABattle(MainBattle& battle, EBattleState state) {
    const SkillSelectionManager& cards = battle.Manager.SkillSelection();
    TAParams::RankBattleResult result;
    result.rank_time = engine::ToInt(battle.BattleTime());
    result.player_rank_count = GetData<PlayerDB>().ChallengeTimes;
    // A tie is 2, a win 1 and any other state 0.
    result.rank_result = state == EBattleState::Tie ? 2 : state == EBattleState::Win ? 1 : 0;
    result.player_cup = battle.GetCups(ECamp::Player);
    result.opponent_cup = battle.GetCups(ECamp::Opponent);
    result.player_hero = IdsAndLevels(BattleHooks::Ins().GetAllHeroWithLocation());
    result.opponent_hero = IdsAndLevels(battle.Computer().GetMatchedHeros());
    result.player_captain = CaptainInfo(battle, ECamp::Player);
    result.opponent_captain = CaptainInfo(battle, ECamp::Opponent);
    result.player_captain_skill_turn = battle.Context.PlayerCaptainSkill.Get(battle.BottomPlayerDataInsID);
    result.opponent_captain_skill_turn = battle.Context.PlayerCaptainSkill.Get(battle.TopPlayerDataInsID);
    for (int seconds : battle.Waves(ECamp::Player).WaveDuationList)
        result.fight_wave_time.push_back({int(result.fight_wave_time.size()) + 1, seconds});
    result.rank_reward = ResultRewards(state);
    result.ai_captain_up_skill_list = cards.GetSelectedSkillList(battle.TopPlayerDataInsID);
    result.captain_up_skill_list = cards.GetSelectedSkillList(battle.BottomPlayerDataInsID);
    // -1 stands for no current season.
    result.arenaseason_id = BattleHooks::Ins().CurrentSeasonId().value_or(-1);
    result.ranktype = RankTool::GetMainRank(result.player_cup)->RankType;
    Analytics::Track(TAEvents::RankBattleResult, result);
    ReportMilestone(state == EBattleState::Win);
}

void TATurn(MainBattle& battle) {
    if (battle.Context.Type == CombatType::AutoChess) {
        auto result = TurnResult<TAParams::AutoChessTurnResult>(battle);
        // Sent as a change in hearts: a hurt of 1 becomes -1, and no hurt stays 0.
        result.round_result = {-int(battle.CheckHurt(ECamp::Player)), -int(battle.CheckHurt(ECamp::Opponent))};
        return Analytics::Track(TAEvents::AutoChessTurnResult, result);
    }
    auto result = TurnResult<TAParams::RankTurnResult>(battle);
    // A main battle reports the hearts each side has left instead of the loss.
    result.player_hp = battle.PlayerHp();
    result.opponent_hp = battle.OpponentHp();
    Analytics::Track(TAEvents::RankTurnResult, result);
}

void UpdateCombatRecords(MainBattle& battle, EBattleState state) {
    const ShownOpponent& opponent = ShownOpponent::Ins();
    // The named fields must keep the order in which the struct declares them. A tie is stored with
    // Win 0, like a defeat, and DifCup takes CupChange as it stands at this call.
    GetData<LevelData>().UpdateCombatRecords({
        .PlayerHP = battle.PlayerHp(),
        .OpponentHP = battle.OpponentHp(),
        .Win = state == EBattleState::Win ? 1 : 0,
        .PlayerCup = MainBattle::PlayerCup(),
        .DifCup = battle.CupChange,
        .OpponentCup = opponent.OpponentCup,
        .Time = ToDateList(TimeManager::GetCurSeconds()),
        .PlayerHeros = IdsAndLevels(BattleHooks::Ins().GetAllHeroWithLocation()),
        .OpponentHeros = IdsAndLevels(battle.Computer().GetMatchedHeros()),
        .OpponentName = opponent.OpponentName,
        .OpponentIcons = {IconAddress(opponent.OpponentAvatarId), IconAddress(opponent.OpponentFrameId)},
    });
}

}   // namespace game::battle
