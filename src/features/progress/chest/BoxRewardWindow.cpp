#include "features/progress/chest/BoxRewardWindow.h"

#include "data/hero/HeroQuality.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>

namespace game {
namespace {

constexpr double lidMs = 400;
constexpr double newCardMs = 600;   // before a new hero presents himself
constexpr float flightSeconds = 0.3f;
constexpr engine::Vector2 cellSize{236, 310};

// The labels are in centred rows. The fewer there are, the larger they are.
struct Spot {
    engine::Vector2 Middle;
    float Scale = 1;
};

Spot SpotOf(int index, int count, const engine::UiObject& area) {
    const int columns = count == 4 ? 2 : count <= 6 ? std::min(count, 3) : 4;
    const int rows = (count + columns - 1) / columns;
    const int row = index / columns, inRow = std::min(columns, count - row * columns);
    const float scale =
        std::min({1.45f, area.Width() / (cellSize.x * float(columns)), area.Height() / (cellSize.y * float(rows))});
    const float x = float(index % columns) - float(inRow - 1) / 2, y = float(row) - float(rows - 1) / 2;
    return {{area.Width() / 2 + x * cellSize.x * scale, area.Height() / 2 + y * cellSize.y * scale}, scale};
}

}   // namespace

void BoxRewardPresenter::Open(const OpenedChest& opened) {
    View().SetRewards(opened);
    SoundManager::Ins().PlayEft(SoundNameDefine::OpenBox);
}

void BoxRewardView::OfferToGuide() {
    CommonTools::AddClassFunc("BoxReward", "GetSuperBoxExitGuide",
                              [](BaseView& view, const engine::Args&) { return &view.Part("loader_bg"); });
    CommonTools::AddClassFunc("BoxReward", "SuperBoxExitClickGuide",
                              [](BaseView&, const engine::Args&) { return engine::Value(); });
    // The hint appears once everything has flown out of the chest.
    CommonTools::AddGuideButton("BoxReward", "GetGuideExitHint", "OnGuideExitClick", "text_exit", "loader_bg");
}

void BoxRewardView::OnCreated() {
    OnClick("loader_bg", [this] {
        if (_isAnimFinished) Close();
    });
    CommonTools::CreatEffect(Part<engine::Graph>("stage/graph_eft"), CommonTools::EffectPath("City/effect_ui_chouka"),
                             {100, 100, 100});
}

// The next chest may reuse the window.
void BoxRewardView::OnClosed() {
    _isAnimFinished = false;
    for (const char* part : {"stage/graph_eft", "stage/gold", "text_exit"}) Part(part).SetVisible(false);
    Part<engine::UiComponent>("stage/reward_list").DisposeChildren();
    if (engine::Node* chest = Part<engine::Graph>("stage/graph_pet").Host(nullptr)) engine::Scene::Destroy(chest);
}

void BoxRewardView::SetRewards(const OpenedChest& opened) {
    const RankBoxCfg& row = GetRow<RankBoxCfg>(opened.Chest.Cid);
    Part("stage/text_name").SetTitle(Text(row.BoxName[1]));
    Part("stage/gold/text_title").SetTitle(Text("R7RankBoxTip10", opened.Gold));
    CommonTools::CreatEffect(Part<engine::Graph>("stage/graph_pet"),
                             CommonTools::PrefabPath("OpenBox/").append(row.BoxSpine), {80, 80, 80});
    Spawn(_openLife, Reveal(opened));
}

void BoxRewardView::PlayChest(std::string_view animation, bool loop) {
    if (engine::Node* chest = Part<engine::Graph>("stage/graph_pet").Hosted())
        chest->Get<engine::Skeleton>()->Play(animation, loop);
}

engine::Task<> BoxRewardView::Reveal(OpenedChest opened) {
    PlayChest("open", false);
    co_await engine::DelayReal(lidMs);
    PlayChest("open_idle", true);
    Part("stage/graph_eft").SetVisible(true);
    Part("stage/gold").SetVisible(true);
    Content()->GetTransition("burst").Play();
    SoundManager::Ins().PlaySkill("GetCoins");

    const int count = int(opened.Items.size());
    for (int i = 0; i < count; ++i) co_await FlyOut(opened.Items[size_t(i)], i, count);
    Part("text_exit").SetVisible(true);
    _isAnimFinished = true;
}

engine::Task<> BoxRewardView::FlyOut(ShopPopItem item, int index, int count) {
    auto& area = Part<engine::UiComponent>("stage/reward_list");
    auto& label = static_cast<engine::UiComponent&>(area.Add(engine::UiPackage::Make("Common/ChipLabel")));
    SetChipLabel(label, item);

    const Spot spot = SpotOf(index, count, area);
    const engine::Vector2 half{label.Width() / 2, label.Height() / 2};
    label.SetPosition(Part("stage/graph_eft").Position() - area.Position() - half);
    label.SetScale(0.2f);
    label.SetRotation(index % 2 == 0 ? -40.f : 40.f);
    TweenPosition(label, spot.Middle - half, flightSeconds).Ease(engine::EaseType::BackOut).Unscaled();
    TweenScale(label, spot.Scale, flightSeconds).Unscaled();
    TweenTurn(label, 0, flightSeconds).Unscaled();
    SoundManager::Ins().PlaySkill(GetRow<HeroCfg>(item.HeroID).Quality >= HeroQuality::Epic ? "ChestRare"
                                                                                            : "ChestChip");
    co_await engine::DelayReal(flightSeconds * 1000);

    if (item.Type == ShopPopType::NewCard) {
        co_await engine::DelayReal(newCardMs);
        const engine::Completion<> showcase = ShowSeniorRewardTool::ShowSeniorReward(item.HeroID);
        co_await showcase;
    }
    CelebrateChipLabel(label, item);
}

}   // namespace game
