#include "battle/view/XBannerWindow.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleContext.h"
#include "battle/view/ViewTools.h"
#include "data/DataManager.h"
#include "engine/core/Callback.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillListCfg.h"

namespace game::battle {
namespace {

void Enqueue(const BannerItem& item) {
    if (auto* banner = ZaveDedi::UIMgr().GetWindow<XBannerPresenter>())
        banner->Add(item);
    else
        ZaveDedi::UIMgr().ShowWindow<XBannerPresenter>(item);
}

std::string LastSkillText(const HeroCfg& hero) {
    const auto* fight = FindRow<HeroFightCfg>(hero.HeroFightStarID);
    if (!fight || fight->SkilledID.empty() || fight->SkilledID.back().empty()) return "";
    const auto* skill = FindRow<SkillListCfg>(fight->SkilledID.back().front());
    return skill && !skill->SkillBattleText.empty() ? Text(skill->SkillBattleText) : "";
}

std::string ComingText(int turn) {
    if (const BattleContext* context = BattleContext::Current())
        for (const BossEntry& boss : context->BossID)
            if (boss.Turn == turn) return Text("R7_WaveTips_Boss", Text("BossName_" + std::to_string(boss.MonsterID)));
    return Text("R7_WaveTips_Battle");
}

}   // namespace

void XBannerTool::ShowRoundBannerStart() { Enqueue({.Type = EBannerType::RoundStart}); }

void XBannerTool::ShowRoundBannerReward(ERoundDefensive defensive, bool playerOnHurt, int silver) {
    Enqueue({.Type = EBannerType::Round, .Defensive = defensive, .PlayerOnHurt = playerOnHurt, .Silver = silver});
}

void XBannerTool::ShowWakeBannerReward(int heroId) { Enqueue({.Type = EBannerType::Wake, .HeroId = heroId}); }

engine::Task<> XBannerTool::ShowSurrenderBanner(ECamp camp) {
    const BannerItem item{.Type = EBannerType::Surrender, .Camp = camp};
    co_await ZaveDedi::UIMgr().ShowWindowAsync<XBannerPresenter>(item);
}

void XBannerTool::AfterBanners(engine::Callback<void()> callback) {
    if (auto* banner = ZaveDedi::UIMgr().GetWindow<XBannerPresenter>())
        banner->OnLastDismissed.push_back(std::move(callback));
    else
        callback();
}

// Others may have been added since the window was asked for.
void XBannerPresenter::Open(BannerItem first) {
    _openLife.Renew();
    if (first.Type == EBannerType::Surrender) _bannerItems.clear();
    _bannerItems.push_front(first);
    Spawn(_openLife, ShowAll());
}

engine::Task<> XBannerPresenter::ShowAll() {
    while (!_bannerItems.empty()) {
        const BannerItem item = _bannerItems.front();
        _bannerItems.pop_front();
        Show(item);
        const int shownMs = item.Type == EBannerType::Wake ? 2000 : 3000;
        co_await engine::DelayReal(shownMs);
        View().Dismiss();
        co_await engine::DelayReal(1000);
        if (item.Type == EBannerType::Surrender) break;
    }
    Close();
    for (const auto& callback : std::exchange(OnLastDismissed, {})) callback();
}

void XBannerPresenter::Show(const BannerItem& item) {
    switch (item.Type) {
        case EBannerType::Round:
            return ShowRoundBanner(item);
        case EBannerType::Wake:
            return ShowWakeBanner(item.HeroId);
        case EBannerType::RoundStart: {
            const int turn = CurrentBattle() ? CurrentBattle()->GetCurrTurnNum() : 1;
            return View().SetRoundStartBanner(Text("R7_WaveTips_Wave", turn), ComingText(turn), true);
        }
        case EBannerType::Surrender:
            if (item.Camp == ECamp::Player)
                return View().SetRoundStartBanner(PlayerBadge::OfPlayer().Name, Text("R7_Surrender_Banner1"), false);
            return View().SetRoundStartBanner(PlayerBadge::OfOpponent().Name, Text("R7_Surrender_Banner2"), false);
    }
}

void XBannerPresenter::ShowRoundBanner(const BannerItem& item) {
    const auto show = [this](std::string_view sign, const std::string& outcome) {
        View().SetRoundBanner(sign, Text("R7_WaveTips_WaveEnd"), outcome);
    };
    const bool hasHeld =
        item.Defensive == ERoundDefensive::OpponentFail || item.Defensive == ERoundDefensive::AllSuccess;
    if (hasHeld) SoundManager::Ins().PlaySkill("WaveHeld");   // a lost heart has a sound of its own
    if (item.Defensive == ERoundDefensive::OpponentFail) return show("💥", Text("R7_WaveTips_EnemyLose", item.Silver));
    if (item.Defensive == ERoundDefensive::AllSuccess) {
        const float growth = DataManager::GlobalFloat("R7DefenseSuccessHpGrowth") / 10000;
        return show("🛡️", Text("R7_WaveTips_BothWin", item.Silver, engine::Format("{0:P1}", growth)));
    }
    if (!item.PlayerOnHurt) return show("😅", Text("R7_WaveTips_PlayerLose2", item.Silver));
    show("💔", Text("R7_WaveTips_PlayerLose", item.Silver, DataManager::GlobalInt("R7InjuryGetSilver")));
}

void XBannerPresenter::ShowWakeBanner(int heroId) {
    if (const auto* hero = FindRow<HeroCfg>(heroId))
        View().SetWakeBanner(PathDF::Common + hero->HeroIcon, Text(hero->HeroName), LastSkillText(*hero));
}

void XBannerView::SetRoundBanner(std::string_view sign, std::string_view title, std::string_view subTitle) {
    Part("round/sign").SetIcon(sign);
    Part("round/round_title").SetTitle(title);
    Part("round/round_sub_title").SetTitle(subTitle);
    Start(0, "Round");
}

void XBannerView::SetWakeBanner(std::string_view icon, std::string_view name, std::string_view skillText) {
    Part("wake/icon").SetIcon(icon);
    Part("wake/wake_title1").SetTitle(name);
    Part("wake/wake_title2").SetTitle(Text("R7_Battle_Tip8"));
    Part("wake/wake_desc1").SetTitle(Text("R7_Battle_Tip9"));
    Part("wake/wake_desc2").SetTitle(skillText);
    Start(1, "Wake");
}

void XBannerView::SetRoundStartBanner(std::string_view title, std::string_view subTitle, bool shrinks) {
    Part("wave/wave_title").SetTitle(title);
    Part("wave/wave_sub_title").SetTitle(subTitle);
    Start(2, "Wave");
    if (shrinks) Content()->GetTransition("WaveShrink").Play(1, 1);
}

void XBannerView::Dismiss() { Content()->GetTransition(_look + "Dismiss").Play(); }

void XBannerView::Start(int page, std::string_view look) {
    // A surrender may interrupt the banner before it.
    if (!_look.empty()) Content()->GetTransition(_look + "Dismiss").Stop();
    Content()->GetTransition("WaveShrink").Stop();
    _look = look;
    Content()->GetController("type").SetIndex(page);
    Content()->GetTransition(_look + "Start").Play();
}

}   // namespace game::battle
