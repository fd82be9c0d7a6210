#include "battle/view/HudPopUps.h"

#include "battle/view/ViewTools.h"
#include "data/hero/HeroData.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/List.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/AutoChessAreaCfg.h"

#include <algorithm>
#include <cmath>

namespace game::battle {
namespace {

using engine::UiComponent;
using engine::Vector2;

constexpr std::string_view bubbleTemplate = "TextBubbleCom";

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
    UiComponent& bubble = Take(bubbleTemplate);
    bubble.Get("title_desc").SetTitle(text);
    PlacePivotAt(bubble, engine::UiRoot::Get().FromWorld(worldPos));
    for (UiComponent* older : _bubbles) {
        const Vector2 apart = older->Position() - bubble.Position();
        if (std::abs(apart.x) < bubble.Width() && std::abs(apart.y) < bubble.Height()) older->SetVisible(false);
    }
    _bubbles.push_back(&bubble);
    Spawn(_life, PlayBubble(&bubble));
}

void HudPopUps::ShowExchangeHero(const HeroData& mine, const HeroData& enemys) {
    SetHeroLab(_hud.Get<UiComponent>("myExchangeHero"), mine);
    SetHeroLab(_hud.Get<UiComponent>("enemyExchangeHero"), enemys);
    _exchange = PlayExchange();
}

void HudPopUps::ShowLineUp(ECamp camp, const LineUp& crew, const StarNums& starNums) {
    constexpr float gap = 40;
    const bool isPlayer = camp == ECamp::Player;
    const engine::UiObject& avatar = _hud.Get(isPlayer ? "avatar_player" : "avatar_opponent");
    UiComponent& card = SetBattleArray(crew, starNums, isPlayer ? "bottom" : "top", avatar.X() + avatar.Width() / 2);
    card.SetY(isPlayer ? avatar.Y() - gap - card.Height() : avatar.Y() + avatar.Height() + gap);
}

void HudPopUps::ShowLobbyLineUp(const Combatant& player, const StarNums& starNums, Vector2 avatarPos) {
    constexpr float belowAvatar = 220;   // the card's heading stands out above it
    UiComponent& card = SetBattleArray(player.DressHeros, starNums, "lobby", avatarPos.x);
    card.SetY(avatarPos.y + belowAvatar);
    const auto* area = AllRows<AutoChessAreaCfg>().Find(player.Area);   // the server may name an unknown one
    card.SetTitle(player.Uname);
    card.Get("area").SetTitle(area ? Text(area->Language) : "");
    card.Get("cup").SetTitle(std::to_string(player.Cup));
}

void HudPopUps::HideLineUp() { _hud.Get("com_array_player").SetVisible(false); }

UiComponent& HudPopUps::SetBattleArray(const LineUp& crew, const StarNums& starNums, std::string_view page,
                                       float anchorX) {
    auto& card = _hud.Get<UiComponent>("com_array_player");
    card.GetController("side").SetPage(page);
    card.GetController("showInfo").SetIndex(page == "lobby");
    const auto showAll = [&](std::string_view list, int heroCamp) {
        LineUp heroes = crew;
        std::erase_if(heroes, [&](const auto& hero) { return hero->CampType() != heroCamp; });
        SetHeroList(card.Get<engine::List>(list), heroes);
    };
    showAll("list_pirate", HeroCamp::Pirate);
    showAll("list_seamonster", HeroCamp::SeaMonster);
    for (size_t i = 0; i < starNums.size(); ++i)
        card.Get("text_num_" + std::to_string(i + 1)).SetTitle(std::to_string(starNums[i]));

    constexpr float margin = 10;
    card.SetX(std::clamp(anchorX - card.Width() / 2, margin, _hud.Width() - card.Width() - margin));
    engine::UiObject& arrow = card.Get("arrow");
    arrow.SetX(anchorX - card.X() - arrow.Width() / 2);
    card.SetVisible(true);
    return card;
}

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
    co_await TweenScale(*bubble, 1, 0.5f).Ease(engine::EaseType::Linear);
    co_await engine::Delay(1500);
    std::erase(_bubbles, bubble);
    Return(bubbleTemplate, *bubble);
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
