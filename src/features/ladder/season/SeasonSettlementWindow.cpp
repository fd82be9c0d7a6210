/*
 * Turns the season's highest trophy count into a rank to show, then lets one tap on the chest end
 * the window. The presenter looks up the rank and decides whether a tap counts, and the view plays
 * the chest and sets the pace. Closing waits for the whole opening animation.
 */
#include "features/ladder/season/SeasonSettlementWindow.h"

#include "data/player/RankTool.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/control/Graph.h"
#include "features/ladder/R7RankTools.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"

namespace game {

void SeasonSettlementPresenter::Open(int maxCups) {
    // Cleared at each opening, or the chest would ignore taps after an earlier run.
    _isOpening = false;
    const ArenaRankCfg& rank = *RankTool::GetMainRank(maxCups);
    View().SetView(maxCups, Text(rank.NameKey), R7RankTools::RankPicture("rank_banner_", rank));
    SoundManager::Ins().Play("SeasonEnd");
}

void SeasonSettlementPresenter::OnOpenClick() {
    // The first tap reads false and leaves true behind, so further taps start no second opening.
    if (!std::exchange(_isOpening, true)) Spawn(_openLife, OpenBox());
}

engine::Task<> SeasonSettlementPresenter::OpenBox() {
    co_await View().OpenBoxAnim();
    Close();
}

void SeasonSettlementView::OnCreated() {
    OnClick("stage/light", &SeasonSettlementPresenter::OnOpenClick);
    CommonTools::CreatEffect(Part<engine::Graph>("stage/box"), CommonTools::PrefabPath("OpenBox/chest_gold"),
                             {80, 80, 80});
}

void SeasonSettlementView::SetView(int cup, std::string_view rankName, std::string_view bannerPath) {
    Part("stage/text_cup").SetTitle(std::to_string(cup));
    Part("stage/text_rank").SetTitle(rankName);
    Part("stage/loader_banner").SetIcon(bannerPath);
}

engine::Task<> SeasonSettlementView::OpenBoxAnim() {
    constexpr double lidMs = 400;
    SoundManager::Ins().PlayEft(SoundNameDefine::OpenBox);
    PlayChest("open", false);
    // The looping idle replaces the opening animation after 400 ms, and the burst plays over it.
    co_await engine::DelayReal(lidMs);
    PlayChest("open_idle", true);
    co_await Content()->GetTransition("burst").Play();
}

void SeasonSettlementView::PlayChest(std::string_view animation, bool loop) {
    // Without a hosted chest only the animation is skipped; the waits still run and the window
    // still closes.
    if (engine::Node* chest = Part<engine::Graph>("stage/box").Hosted())
        chest->Get<engine::Skeleton>()->Play(animation, loop);
}

}   // namespace game
