#include "battle/view/ViewTools.h"

#include "battle/board/OpponentSystem.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleContext.h"
#include "battle/core/BattleHooks.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/core/Callback.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextField.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/tools/UiEffects.h"

namespace game::battle {
namespace {

std::string AddressOf(const PlayerIconCfg* picture) { return picture ? PathDF::Common + picture->Icon : ""; }

// Falls back to the default picture of its type.
std::string AddressOf(int id, PlayerIconType type) {
    const auto* picture = FindRow<PlayerIconCfg>(id);
    return AddressOf(picture && picture->Type == int(type) ? picture : PlayerManager::Ins().GetDefaultAvatar(type));
}

}   // namespace

bool IsAutoChess() {
    const BattleContext* context = BattleContext::Current();
    return context && context->Type == CombatType::AutoChess;
}

PlayerBadge PlayerBadge::OfPlayer() {
    PlayerManager& player = PlayerManager::Ins();
    return {player.GetPlayerName(), AddressOf(player.GetPlayerAvatar()), AddressOf(player.GetPlayerAvatarFrame()),
            IsAutoChess() ? BattleContext::Current()->PlayerData.Cup : player.PlayerData().CupNum};
}

PlayerBadge PlayerBadge::OfOpponent() {
    const ShownOpponent& shown = ShownOpponent::Ins();
    return {shown.OpponentName, AddressOf(shown.OpponentAvatarId, PlayerIconType::Avatar),
            AddressOf(shown.OpponentFrameId, PlayerIconType::Frame), shown.OpponentCup};
}

PlayerBadge PlayerBadge::Of(const Combatant& combatant) {
    return {combatant.Uname, AddressOf(combatant.Icon, PlayerIconType::Avatar),
            AddressOf(combatant.Frame, PlayerIconType::Frame), combatant.Cup};
}

PlayerBadge PlayerBadge::OfIcons(int avatarId, int frameId) {
    return {"", AddressOf(avatarId, PlayerIconType::Avatar), AddressOf(frameId, PlayerIconType::Frame)};
}

void PlayerBadge::ShowOn(engine::UiComponent& avatar) const {
    avatar.Get<engine::Loader>("avatar").SetIcon(Icon);
    avatar.Get<engine::Loader>("frame").SetIcon(Frame);
}

LineUp CrewOf(ECamp camp) {
    const BaseBattle* battle = CurrentBattle();
    if (!battle) return {};
    if (camp == ECamp::Opponent) {
        OpponentSystem* computer = OpponentSystem::Of(*battle, camp);
        LineUp crew = computer ? computer->GetAllHeros() : LineUp();
        std::erase_if(crew, [](const auto& hero) { return hero->CampType() == HeroCamp::Captain; });
        return crew;
    }
    LineUp crew = battle->Context.GetHeroData(LocalPlayerInsID, HeroCamp::Pirate);
    const LineUp monsters = battle->Context.GetHeroData(LocalPlayerInsID, HeroCamp::SeaMonster);
    crew.insert(crew.end(), monsters.begin(), monsters.end());
    return crew;
}

void SetHeroLab(engine::UiComponent& card, const HeroData& hero) {
    if (!hero.Config()) return;
    HeroItemShow show = HeroTool::HeroConfig2HeroItemShow(*hero.Config());
    show.State = EHeroShowState::Normal;
    show.Level = hero.Lv;
    HeroTool::SetHeroLabelV2(card, show);
    card.Get("pb").SetVisible(false);
    card.Get("text_pb").SetVisible(false);
}

void SetHeroList(engine::List& list, const LineUp& heroes) {
    list.ReturnAll();
    for (const auto& hero : heroes) {
        engine::UiComponent& item = list.TakeItem();
        SetHeroLab(item.Get<engine::UiComponent>("card"), *hero);
        item.SetTitle(Text(hero->Config()->HeroName));
    }
}

void SetPrice(engine::TextField& text, int price, bool isAffordable) {
    text.SetText(std::to_string(price));
    text.SetColor(isAffordable ? engine::White : engine::Color{255, 0, 0, 255});
}

void PlacePivotAt(engine::UiObject& object, engine::Vector2 point) {
    object.SetPosition(point.x - object.Width() * object.PivotX(), point.y - object.Height() * object.PivotY());
}

void AttachEffect(engine::Graph& holder, std::string_view path, float scale) {
    CommonTools::CreatEffect(holder, "XGame/Effects/" + std::string(path), {scale, scale, scale}, true);
}

void ReplayEffect(engine::Graph& holder, std::string_view path, float scale) {
    holder.SetVisible(false);
    AttachEffect(holder, path, scale);
    holder.SetVisible(true);
}

void ResumeCombatSpeed() {
    if (BattleContext* context = BattleContext::Current()) context->RefreshTimeSpeed(TimeSpeedState::Combat);
}

void OfferAd(std::string question, engine::Life& life, engine::Callback<void()> onRewarded) {
    BattleHooks::Ins().ShowAd(std::move(question), [owner = engine::Ref<engine::Life>(life), onRewarded] {
        if (owner) onRewarded();
    });
}

}   // namespace game::battle
