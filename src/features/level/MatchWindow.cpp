/*
 * Presents the two sides of a match for a few seconds, reports the pairing to analytics and closes
 * by itself. Opening starts the timer, fills both sides from the player's data and the shown
 * opponent, and sends the report if a battle exists. When the time is up, the boss notice is
 * passed to the battle's own interface before this window goes. The view adds the entrance, the
 * effect and a closing animation of fixed length.
 */
#include "features/level/MatchWindow.h"

#include "battle/board/MapSystem.h"
#include "battle/board/OpponentSystem.h"
#include "battle/core/BattleHooks.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/UISystem.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/Scene.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "net/sdk/TASDK.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"

namespace game {

using battle::GameManager;
using battle::ShownOpponent;

namespace {

constexpr double showingMs = 3000, closingMs = 500;

std::vector<int> IdsAndLevels(const HeroList& heros) {
    std::vector<int> list;
    // ID and level alternate in one flat list, so the length is twice the number of heroes.
    for (const auto& hero : heros) list.insert(list.end(), {hero->Cid, hero->Lv});
    return list;
}

// Needs a running battle, from which the map and the computer's heroes are read. A season ID of -1
// stands for no current season, and a hatchType of 0 for none chosen.
void ReportMatch(battle::MainBattle& battle, int hatchType) {
    const int cups = battle::MainBattle::PlayerCup();
    const ArenaRankCfg& rank = *RankTool::GetMainRank(cups);
    const TAParams::RankMatch match{.player_rank_count = GetData<PlayerDB>().ChallengeTimes,
                                    .player_cup = cups,
                                    .opponent_cup = ShownOpponent::Ins().OpponentCup,
                                    .mapid = battle.GetSystem<battle::MapSystem>()->MapID(),
                                    .monster_summon_type = hatchType,
                                    .player_hero = IdsAndLevels(HeroSystemManager::Ins().GetDressedHero()),
                                    .opponent_hero = IdsAndLevels(battle.Computer().GetAllHeros()),
                                    .arenarank_id = rank.ID,
                                    .arenaseason_id = battle::BattleHooks::Ins().CurrentSeasonId().value_or(-1),
                                    .ranktype = rank.RankType};
    TASDK::Ins().Track(TAEvents::RankMatch, match);
}

}   // namespace

void MatchPresenter::Open() {
    // The timer belongs to _openLife and asks for no tap, so the window ends even if there is
    // neither a battle nor a hatch type.
    Spawn(_openLife, CloseLater());
    View().SetPlayer(PlayerManager::Ins().GetPlayerName(), GetData<PlayerDB>().CupNum);
    View().SetOpponent(ShownOpponent::Ins().OpponentName, ShownOpponent::Ins().OpponentCup);
    const HatchMonsterTypeCfg* hatchType = MatchDataManager::Ins().HatchMonsterType;
    if (hatchType) View().SetHatchType(*hatchType);
    if (battle::MainBattle* battle = GameManager::Battle()) ReportMatch(*battle, hatchType ? hatchType->ID : 0);
}

engine::Task<> MatchPresenter::CloseLater() {
    co_await engine::Delay(showingMs);
    // The battle is looked up again after the wait, because it may have ended or gone in those
    // three seconds. The notice is shown only if it is still being played.
    if (battle::MainBattle* battle = GameManager::Battle(); battle && !battle->IsFinished())
        battle->UI().ShowBossNotice();
    Close();
}

void MatchView::OnCreated() {
    const std::string effect = CommonTools::BattleEffectPath("Effect_New/effect_boat_vs");
    CommonTools::CreatEffect(Part<engine::Graph>("effect"), effect, {0.8f, 0.8f, 0.8f});
}

void MatchView::OnOpened() {
    // Starts from full opacity, whatever value the content was left with.
    Content()->SetAlpha(1);
    Content()->GetTransition("Enter").Play();
    SoundManager::Ins().Play("Versus");
}

engine::Task<> MatchView::DoCloseAnimation() {
    // The effect is taken out of its graph and destroyed first, so it isn't on screen while the
    // rest plays its way out.
    engine::Scene::Destroy(Part<engine::Graph>("effect").Host(nullptr));
    Content()->GetTransition("Out").Play();
    // The transition itself isn't awaited; this half second decides how long closing takes, so a
    // longer "Out" would be cut short.
    co_await engine::DelayReal(closingMs);
}

void MatchView::SetHatchType(const HatchMonsterTypeCfg& type) {
    Part("spawn_loader").SetIcon(PathDF::Common + type.HatchMonsterTypePic);
    Part("spawn_desc").SetTitle(Text(type.HatchMonsterTypeText));
}

// The prefix selects one side's parts, so both sides need the same four names after it. The rank's
// title and icon are derived from the cups and can't disagree with the number shown.
void MatchView::SetSide(const std::string& prefix, std::string_view name, int cups) {
    const ArenaRankCfg& rank = *RankTool::GetMainRank(cups);
    Part(prefix + "name").SetTitle(name);
    Part(prefix + "title").SetTitle(Text(rank.NameKey));
    Part(prefix + "rank").SetIcon(PathDF::Common + engine::Format("Rank_{0}_{1}", rank.Rank[0], rank.Rank[1]));
    Part(prefix + "cup_num").SetTitle(std::to_string(cups));
}

}   // namespace game
