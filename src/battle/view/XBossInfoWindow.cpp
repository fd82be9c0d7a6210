#include "battle/view/XBossInfoWindow.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleContext.h"
#include "battle/core/BattleHooks.h"
#include "battle/view/ViewTools.h"
#include "battle/view/XMainWindow.h"
#include "data/player/PlayerManager.h"
#include "engine/input/Input.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/tools/UiPlaces.h"

#include <cmath>

namespace game::battle {
namespace {

using engine::Delay;
using engine::Task;

constexpr std::string_view rollPortraits[] = {"BossHead_4010010", "BossHead_4010020", "BossHeadFake_1",
                                              "BossHeadFake_2",   "BossHeadFake_3",   "BossHeadFake_4",
                                              "BossHeadFake_5",   "BossHeadFake_6"};

}   // namespace

void XBossInfoPresenter::RandomBoss(const XMonsterCfg& boss, int bossWave) {
    const std::string id = std::to_string(boss.ID);
    const std::string portrait = PathDF::Common + ("BossHead_" + id), name = Text("BossName_" + id);
    View().SetBossInfo(portrait, Text("R7_Battle_Tip15", bossWave), name, Text("BossDes_" + id));
    View().RandomBoss(portrait, name);
}

void XBossInfoView::OnCreated() {
    Part("stage").SetVisible(false);
    AttachEffect(Part<engine::Graph>("stage/random_Com/effect_graph"), "Effect_New/effect_ui_boss", 150);
    AttachEffect(Part<engine::Graph>("fly_effect_graph"), "Shadow/Projectiles_electric_white_ui", 100);
}

void XBossInfoView::OnUpdate(float) {
    if (_animFinished && engine::Input::PointerWentDown()) Part("stage").SetVisible(false);
}

void XBossInfoView::SetBossInfo(std::string_view portrait, std::string_view title, std::string_view name,
                                std::string_view text) {
    auto& info = Part<engine::UiComponent>("stage/info_Com");
    info.Get("icon_loader").SetIcon(portrait);
    info.Get("title_text").SetTitle(title);
    info.Get("name_text").SetTitle(name);
    info.Get("des_text").SetTitle(text);
}

void XBossInfoView::RandomBoss(std::string portrait, std::string name) {
    _life.Renew();
    Spawn(_life, Roll(std::move(portrait), std::move(name)));
}

void XBossInfoView::ShowBossInfo() { Part("stage").SetVisible(true); }

void XBossInfoView::OnGuideBoss() { ResumeCombatSpeed(); }

Task<> XBossInfoView::Roll(std::string portrait, std::string name) {
    auto& roll = Part<engine::UiComponent>("stage/random_Com");
    _animFinished = false;
    Part("stage/info_Com").SetAlpha(0);
    roll.SetAlpha(1);
    roll.SetScale(1);
    roll.Get("name_text").SetTitle(Text("HUD_BOSS"));   // so that the ribbon isn't empty
    ShowBossInfo();
    SoundManager::Ins().PlaySkill("BossWarning");
    if (std::exchange(_portrait, portrait) != portrait) co_await PlayRandomIconAnimation();

    roll.Get("name_text").SetTitle(name);
    roll.Get("icon_loader").SetIcon(portrait);
    roll.GetTransition("stop").Play();
    SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
    co_await Delay(1000);

    engine::Transition& reveal = Content()->GetTransition("random");
    reveal.Play();
    co_await Delay(reveal.Duration() * 1000);
    co_await WaitForReading();
    co_await FlyToHud(portrait);
    Part("stage").SetVisible(false);
    _animFinished = true;
}

Task<> XBossInfoView::PlayRandomIconAnimation() {
    constexpr int steps = 30;
    for (int i = 0; i < steps; ++i) {
        const std::string_view portrait = rollPortraits[_random.Range(0, int(std::size(rollPortraits)))];
        Part("stage/random_Com/icon_loader").SetIcon(PathDF::Common + portrait);
        SoundManager::Ins().Play("TurnAnim");
        const double slowdown = 1 + std::max(0.0, double(i) / steps - 0.7) / 0.3 * 0.5;
        co_await Delay(50 * std::pow(1.2, i / 5.0) * slowdown);
    }
}

// The tutorial stops the game time, so its wait lasts until the player's tap.
Task<> XBossInfoView::WaitForReading() {
    constexpr int guideId = GameConfig::Guide::BossGuideId;
    BattleContext* context = BattleContext::Current();
    const bool isGuided = context && BattleHooks::Ins().CheckSystemGuide() &&
                          !PlayerManager::Ins().CheckGuideComplete(guideId) &&
                          BattleHooks::Ins().CheckAndDoGuide(guideId);
    if (isGuided) context->RefreshTimeSpeed(TimeSpeedState::Pause);
    // The next wave doesn't wait, and must not come unseen.
    constexpr int step = 100;
    const auto hasWaveBegun = [] { return CurrentBattle() && CurrentBattle()->IsWaveInProgress(ECamp::Opponent); };
    for (int leftMs = isGuided ? 1000 : 3000; leftMs > 0 && !hasWaveBegun(); leftMs -= step) co_await Delay(step);
}

Task<> XBossInfoView::FlyToHud(std::string portrait) {
    const engine::Ref<XMainPresenter> hud = ZaveDedi::UIMgr().GetWindow<XMainPresenter>();
    if (!hud) co_return;
    const auto middleOf = [](const engine::UiObject& part) { return CommonTools::GetGObjCenter(part); };
    engine::UiObject& spark = Part("fly_effect_graph");
    spark.SetPosition(middleOf(Part("stage/info_Com/icon_loader")));
    spark.SetVisible(true);
    co_await TweenPosition(spark, middleOf(hud->View().GetBossIconLoader()), 0.75f);
    spark.SetVisible(false);
    if (!hud) co_return;
    hud->View().GetBossIconLoader().SetIcon(portrait);
    hud->View().Part("boss").SetVisible(true);
}

}   // namespace game::battle
