#include "battle/view/HudPopUps.h"

#include "battle/view/ViewTools.h"
#include "engine/ui/Graph.h"
#include "engine/ui/List.h"
#include "engine/ui/UiPackage.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/UiTweens.h"

#include <algorithm>

namespace game::battle {
namespace {

using engine::UiComponent;
using engine::Vector2;

constexpr std::string_view Bubble = "TextBubbleCom";

}   // namespace

void HudPopUps::ShowGain(std::string_view label, int num, Vector2 position) {
    UiComponent& gain = Take(label);
    position.y -= 64 * float(_risingGains++);   // a turn can pay twice at once
    gain.SetPosition(position);
    gain.SetTitle("+" + std::to_string(num));
    TweenPosition(gain, engine::Axis::Y, position.y - 100, 0.5f).OwnedBy(_life).OnDone([this, label, &gain] {
        --_risingGains;
        Return(label, gain);
    });
}

void HudPopUps::ShowHeroTextBubble(std::string_view text, engine::Vector3 worldPos) {
    UiComponent& bubble = Take(Bubble);
    bubble.Get("title_desc").SetTitle(text);
    PlacePivotAt(bubble, engine::UiRoot::Get().FromWorld(worldPos));
    Spawn(_life, PlayBubble(&bubble));
}

void HudPopUps::ShowExchangeHero(const HeroData& mine, const HeroData& enemys) {
    SetHeroLab(_hud.Get<UiComponent>("myExchangeHero"), mine);
    SetHeroLab(_hud.Get<UiComponent>("enemyExchangeHero"), enemys);
    _exchange = PlayExchange();
}

void HudPopUps::ShowLineUp(ECamp camp, const LineUp& pirates, const LineUp& seaMonsters,
                           const std::array<int, 5>& starNums) {
    auto& card = _hud.Get<UiComponent>("com_array_player");
    SetHeroList(card.Get<engine::List>("list_pirate"), pirates);
    SetHeroList(card.Get<engine::List>("list_seamonster"), seaMonsters);
    for (size_t i = 0; i < starNums.size(); ++i)
        card.Get("text_num_" + std::to_string(i + 1)).SetTitle(std::to_string(starNums[i]));

    constexpr float gap = 40;
    const bool isPlayer = camp == ECamp::Player;
    const engine::UiObject& avatar = _hud.Get(isPlayer ? "avatar_player" : "avatar_opponent");
    card.GetController("side").SetPage(isPlayer ? "bottom" : "top");
    card.SetY(isPlayer ? avatar.Y() - gap - card.Height() : avatar.Y() + avatar.Height() + gap);
    card.SetVisible(true);
}

void HudPopUps::HideLineUp() { _hud.Get("com_array_player").SetVisible(false); }

UiComponent& HudPopUps::Take(std::string_view item) {
    std::vector<UiComponent*>& idle = _idle[item];
    if (idle.empty()) return _hud.Add(engine::UiPackage::Make("X_MainView", item));
    UiComponent& part = *idle.front();
    idle.erase(idle.begin());
    part.SetVisible(true);
    return part;
}

void HudPopUps::Return(std::string_view item, UiComponent& part) {
    part.SetVisible(false);
    _idle[item].push_back(&part);
}

engine::Task<> HudPopUps::PlayBubble(UiComponent* bubble) {
    bubble->SetScale(0);
    co_await TweenScale(*bubble, 1, 0.5f).Ease(engine::EaseType::BackOut);
    co_await engine::Delay(1500);
    Return(Bubble, *bubble);
}

engine::Task<> HudPopUps::PlayExchange() {
    const auto showCards = [this](bool isShow) {
        _hud.Get("myExchangeHero").SetVisible(isShow);
        _hud.Get("enemyExchangeHero").SetVisible(isShow);
    };
    showCards(true);
    engine::Transition& exchange = _hud.GetTransition("Exchange");
    exchange.UseGameTime(true);
    exchange.Play();
    PlayExchangeEffect("Battle/effect_kapai_csm1");
    co_await engine::Delay(2300);
    PlayExchangeEffect("Battle/effect_kapai_csm2");
    co_await engine::Delay(1400);
    showCards(false);
}

void HudPopUps::PlayExchangeEffect(std::string_view effect) {
    for (const char* holder : {"myExchangeHeroEffect", "enemyExchangeHeroEffect"})
        ReplayEffect(_hud.Get<engine::Graph>(holder), effect, 100);
}

}   // namespace game::battle
