#include "features/ladder/season/SeasonRankResetWindow.h"

#include "data/player/RankTool.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/Scene.h"
#include "engine/ui/control/Graph.h"
#include "features/ladder/R7RankTools.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <cmath>

namespace game {

using engine::Task;
using engine::UiComponent;
using engine::UiObject;

namespace {

constexpr float countSeconds = 2;
constexpr double lingerMs = 2000;

void ShowRank(UiComponent& label, int cups) {
    const ArenaRankCfg& rank = *RankTool::GetMainRank(cups);
    label.SetIcon(PathDF::Common + fmt::format("Rank_{}_0", rank.Rank[0]));
    label.Get("bg_rank_banner").SetIcon(R7RankTools::RankPicture("rank_title_", rank));
    label.Get("text_rank").SetTitle(Text(rank.NameKey));
    label.SetTitle(std::to_string(cups));
}

Task<> ScrollNumberAsync(engine::Ref<UiObject> text, int start, int end, float seconds) {
    for (float elapsed = 0; elapsed < seconds; elapsed += engine::Clock::Dt()) {
        text->SetTitle(std::to_string(start + int(std::floor(elapsed / seconds * float(end - start)))));
        co_await engine::NextFrame();
    }
    text->SetTitle(std::to_string(end));
}

}   // namespace

void SeasonRankResetPresenter::Open(int lastCup, int baseCup, int resetCup) {
    _baseCup = baseCup;
    _resetCup = resetCup;
    _isOver = false;
    View().SetView(lastCup);
}

void SeasonRankResetPresenter::OnLastSeasonClick() { Spawn(_openLife, Reset()); }

void SeasonRankResetPresenter::OnCloseBtnClick() {
    if (_isOver) Close();
}

Task<> SeasonRankResetPresenter::Reset() {
    co_await View().ShowResetAnim(_baseCup, _resetCup);
    _isOver = true;
}

void SeasonRankResetView::OnCreated() {
    OnClick("click_mask", &SeasonRankResetPresenter::OnLastSeasonClick);
    OnClick("mask", &SeasonRankResetPresenter::OnCloseBtnClick);
    CommonTools::CreatEffect(Part<engine::Graph>("act_main/last_season/effect"),
                             CommonTools::BattleEffectPath("Effect_New/effect_paiwei_duanwei"), {100, 100, 100});
}

void SeasonRankResetView::SetView(int lastCup) {
    ShowRank(Part<UiComponent>("act_main/last_season"), lastCup);
    Part("click_mask").SetVisible(true);
}

Task<> SeasonRankResetView::ShowResetAnim(int baseCup, int resetCup) {
    UiComponent& main = Part<UiComponent>("act_main");
    UiComponent& now = main.Get<UiComponent>("now_season");
    Part("click_mask").SetVisible(false);
    Part("tips").SetVisible(false);
    ShowRank(now, baseCup);
    SoundManager::Ins().Play("ShipAhoy");
    co_await main.GetTransition("reset1").Play();
    if (resetCup != baseCup) {
        co_await engine::All(FlyCups(), ScrollNumberAsync(&now, baseCup, resetCup, countSeconds));
        ShowRank(now, resetCup);
        SoundManager::Ins().Play("RankUp");
        co_await now.GetTransition("reset").Play();
    }
    co_await engine::Delay(lingerMs);
    if (engine::Node* effect = main.Get<engine::Graph>("last_season/effect").Host(nullptr))
        engine::Scene::Destroy(effect);
    co_await main.GetTransition("reset2").Play();
    Part("tips").SetVisible(true);
}

Task<> SeasonRankResetView::FlyCups() {
    UiComponent& stage = Part<UiComponent>("flight");
    const auto middleOf = [&](std::string_view path) {
        const UiObject& cup = Part(path);
        return stage.FromRoot(CommonTools::GetGObjCenter(cup));
    };
    return _flight.PlayExplodeFlyAnim(&stage, middleOf("act_main/last_season/cup"), middleOf("act_main/now_season/cup"),
                                      TrophyFlight::MostIcons, nullptr);
}

}   // namespace game
