#include "features/ladder/R7RankTrophyAnimWindow.h"

#include "data/blocks/SeasonData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Wait.h"
#include "engine/math/Random.h"
#include "engine/ui/UiPackage.h"
#include "engine/ui/UiTweens.h"
#include "features/ladder/LadderHooks.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "ui_common/city/CityWindow.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {

using engine::Task;
using engine::Vector2;

namespace {

constexpr int mostIcons = 10, newcomerCups = 40;
constexpr double lossStepMs = 100, burstMs = 350, flightGapMs = 50;
constexpr float burstScale = 1.6f;

// The main-level window follows CupNum by itself.
void ApplyCups(int change) {
    PlayerDB& player = GetData<PlayerDB>();
    player.CupAddNum = player.CupAddNum - change;
    const int cups = std::max(0, player.CupNum + change);
    player.MaxCupNum = std::max<int>(player.MaxCupNum, cups);
    player.CupNum = cups;
    if (auto* city = ZaveDedi::UIMgr().GetWindow<CityPresenter>()) city->RefreshTrophyView();
}

void InitSeasonData() {
    LadderHooks::Ins().InitSeasonData();
    if (!LadderHooks::Ins().JoinedSeasonEnd()) return;
    auto& best = GetData<SeasonData>().SeasonMaxCupNum;
    best = std::max<int>(best, GetData<PlayerDB>().CupNum);
}

Vector2 GetRadiusPos(Vector2 centre, int index, int count) {
    const float distance = (1 - engine::SharedRandom().Range(0.f, 0.5f)) * 200;
    const float angle = 2 * std::numbers::pi_v<float> * float(index) / float(count);
    return centre + Vector2{std::cos(angle), std::sin(angle)} * distance;
}

}   // namespace

void R7RankTrophyAnimPresenter::Open() {
    const PlayerDB& player = GetData<PlayerDB>();
    const int change = player.CupAddNum, target = player.CupNum + change;
    const bool isRising = RankTool::GetMainRank(target)->ID > RankTool::GetMainRank(player.CupNum)->ID;
    View().SetMaskShow(isRising || target < newcomerCups);
    if (change == 0) return Close();
    View().Announce(change);
    Spawn(_openLife, change > 0 ? Gain(change) : Lose(-change));
}

Task<> R7RankTrophyAnimPresenter::Gain(int cups) {
    const ArenaRankCfg* before = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    const int icons = std::min(cups, mostIcons);
    const std::function<void(int)> land = [cups, icons](int landedBefore) {
        SoundManager::Ins().Play("TrophyGain");
        ApplyCups(cups / icons + (landedBefore < cups % icons));
    };
    co_await View().PlayAnim(icons, land);

    const ArenaRankCfg* after = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    if (after != before) {
        SoundManager::Ins().Play("RankUp");
        MatchDataManager::Ins().UpdateDressHeros();
    }
    InitSeasonData();
    if (after->Rank[0] > before->Rank[0]) ZaveDedi::EventMgr().Send(EventConfig::OnRankUp, {.BigRank = after->Rank[0]});
    Close();
}

Task<> R7RankTrophyAnimPresenter::Lose(int cups) {
    SoundManager::Ins().Play("TrophyLoss");
    for (int step = 0; step < cups; ++step) {
        co_await engine::Delay(lossStepMs);
        ApplyCups(-1);
    }
    InitSeasonData();
    Close();
}

void R7RankTrophyAnimView::OnClosed() {
    for (const auto& icon : std::exchange(_icons, {}))
        if (icon) icon->Dispose();
}

void R7RankTrophyAnimView::SetMaskShow(bool isShown) { Part("mask").SetVisible(isShown); }

void R7RankTrophyAnimView::Announce(int change) {
    Part("text_change").SetTitle((change > 0 ? "+" : "") + std::to_string(change));
    Content()->GetTransition("announce").Play();
}

Task<> R7RankTrophyAnimView::PlayAnim(int count, std::function<void(int)> onLanded) {
    co_await ShowExplode(count);
    co_await engine::Delay(burstMs);
    const Vector2 bar = Part("rank_pb").Position();
    _landed = 0;
    for (size_t i = 0; i < _icons.size(); ++i) {
        const float seconds = engine::SharedRandom().Range(0.2f, 0.5f);
        engine::UiObject* icon = _icons[i].Get();
        TweenScale(*icon, 1, seconds).Ease(engine::EaseType::QuartIn);
        TweenPosition(*icon, bar, seconds).Ease(engine::EaseType::QuadIn).OnDone([this, icon, onLanded] {
            icon->SetVisible(false);
            onLanded(_landed++);
        });
        co_await engine::Delay(flightGapMs);
    }
    co_await engine::Until([this, count] { return _landed == count; });
}

// Apart from each other in two hops, one frame after the other.
Task<> R7RankTrophyAnimView::ShowExplode(int count) {
    const Vector2 centre = Part("center").Position();
    for (int i = 0; i < count; ++i) {
        auto& icon = Content()->AddAt(engine::UiPackage::Make("R7RankTrophyAnimWin/Label_Item"), 0);
        _icons.push_back(&icon);
        icon.SetPivot(0.5f, 0.5f, true);
        icon.SetPosition(centre);
        icon.SetScale(burstScale);
        const Vector2 target = GetRadiusPos(centre, i, count), way = target - centre;
        const Vector2 hop = {centre.x + way.x / 3, target.y + way.y / 3};
        engine::TweenSequence(
            {TweenPosition(icon, hop, 0.1f).Unscaled(), TweenPosition(icon, target, 0.2f).Unscaled()});
        co_await engine::NextFrame();
    }
}

}   // namespace game
