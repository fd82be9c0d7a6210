#include "battle/view/HudCaptain.h"

#include "battle/view/ViewTools.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextField.h"
#include "framework/define/QualityColor.h"
#include "framework/ui/WindowKit.h"

#include <numeric>

namespace game::battle {
namespace {

using engine::Graph;
using engine::Loader;
using engine::TextField;
using engine::UiComponent;

constexpr std::string_view starTexts[] = {"R7_Summon_Tip0", "R7_Summon_Tip1", "R7_Summon_Tip2", "R7_Summon_Tip3",
                                          "R7_Summon_Tip4"};

void FillRate(UiComponent& row, size_t index, int weight, int sum) {
    const auto color = *engine::Color::Parse(index == 0 ? "#d9c3a0" : QualityColor::GetColor(int(index) + 1));
    const float percent = sum > 0 ? float(weight) * 100 / float(sum) : 0;
    auto& prop = row.Get<TextField>("prop");
    prop.SetText(engine::Format(weight == 0 || weight == sum ? "{0:F0}%" : "{0:F1}%", percent));
    prop.SetColor(Mix(color, engine::White, 0.35f));   // easier to read on the dark panel
    row.Get<Loader>("icon").SetTint(color);
    row.SetTitle(Text(starTexts[index]));
}

}   // namespace

HudCaptain::HudCaptain(UiComponent& levelPanel, UiComponent& skillButton, bool isPlayer)
    : _panel(levelPanel), _button(skillButton), _isPlayer(isPlayer) {
    _panel.SetVisible(false);
    _button.SetVisible(false);
    for (const auto& [holder, effect] : {std::pair{"effect_skill", "Battle/effect_ui_captain_loop"},
                                         {"effect_silence", "Battle/effect_ui_captain_selint"},
                                         {"effect_frozen", "Battle/effect_ui_captain_ice"},
                                         {"effect_release", "Battle/effect_ui_captain_once"}}) {
        AttachEffect(_button.Get<Graph>(holder), effect, 100);
        _button.Get(holder).SetVisible(false);
    }
}

void HudCaptain::InitUpLevel() {
    ShowLevelPanel(true);
    HideSummonProbability();
    SetLevel(1, false);
}

void HudCaptain::ShowLevelPanel(bool isShow) { _panel.SetVisible(isShow); }

void HudCaptain::SetLevel(int lv, bool isLvUp) {
    _panel.Get("upLevelEffect").SetVisible(false);   // or it would play again whenever the panel is shown
    if (isLvUp) ReplayEffect(_panel.Get<Graph>("upLevelEffect"), "Battle/effect_ship_levelup", 300);
    _panel.SetTitle(Text("EQUIP_LEVEL") + std::to_string(lv));
}

void HudCaptain::UpdateUpLvCost(bool isNotFull, bool isEnough, int price) {
    _panel.GetController("state").SetIndex(isNotFull ? 0 : 1);
    auto& button = _panel.Get<UiComponent>("upBtn");
    button.GetController("affordable").SetIndex(isEnough);
    SetPrice(button.Get<TextField>("title"), price, isEnough);
}

void HudCaptain::ShowSummonProbability(int captainLevel, CfgArray<int> weights) {
    _oddsHiding = {};
    _panel.Get("rateInfo").SetVisible(true);
    _panel.Get("propTitle").SetTitle(Text("R7_Summon_Tip8", captainLevel));
    auto& rows = _panel.Get<engine::List>("RateList");
    const int sum = std::accumulate(weights.begin(), weights.end(), 0);
    rows.ReturnAll();
    for (size_t i = 0; i < std::size(starTexts); ++i)
        FillRate(rows.TakeItem(), i, i < weights.size() ? weights[i] : 0, sum);
}

void HudCaptain::HideSummonProbability() { _panel.Get("rateInfo").SetVisible(false); }

void HudCaptain::SummonProbabilityInfoAutoHide() { _oddsHiding = HideOddsLater(); }

void HudCaptain::ShowCaptainSkill(bool isShow) { _button.SetVisible(isShow); }

void HudCaptain::InitCaptainSkillInfo(std::string_view headIcon, std::string_view skillIcon) {
    _button.Get("headIcon").SetIcon(PathDF::Common + headIcon);
    _button.Get("skillIcon").SetIcon(PathDF::Common + skillIcon);
}

void HudCaptain::UpdateCaptainSkillCD(int sumCd, int remainCd, bool canRelease) {
    if (remainCd < 0) return ShowCaptainSkill(false);
    _button.SetTitle(remainCd >= 1 ? std::to_string(remainCd) : "");
    _button.Get<Loader>("mask").SetAmount(remainCd < 1 || sumCd < 1 ? 0 : float(remainCd) / float(sumCd));
    _button.Get("skillIcon").SetVisible(remainCd == 0);
    _button.Get("headIcon").SetVisible(remainCd != 0);
    _button.Get("effect_skill").SetVisible(_isPlayer && canRelease && remainCd == 0);
}

void HudCaptain::ShowReleaseEffect() { _releaseFlash = FlashRelease(); }
void HudCaptain::ShowSilenceEffect(bool isShow) { _button.Get("effect_silence").SetVisible(isShow); }
void HudCaptain::ShowFrozenEffect(bool isShow) { _button.Get("effect_frozen").SetVisible(isShow); }

engine::Task<> HudCaptain::HideOddsLater() {
    co_await engine::Delay(2000);
    HideSummonProbability();
}

engine::Task<> HudCaptain::FlashRelease() {
    _button.Get("effect_release").SetVisible(true);
    co_await engine::DelayReal(1000);
    _button.Get("effect_release").SetVisible(false);
}

}   // namespace game::battle
