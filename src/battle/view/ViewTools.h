#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "engine/core/Callback.h"
#include "engine/math/Vector.h"

#include <string>
#include <string_view>

namespace engine {
class Graph;
class Life;
class List;
class TextField;
class UiComponent;
class UiObject;
}   // namespace engine

// What several windows of the battle show in the same way.
namespace game::battle {

// A player as the windows show him. The pictures are addresses, and empty if their rows are missing.
struct PlayerBadge {
    std::string Name, Icon, Frame;
    int Cups = 0;   // trophies, or in auto-chess its points

    static PlayerBadge OfPlayer();
    static PlayerBadge OfOpponent();
    static PlayerBadge Of(const Combatant& combatant);
    static PlayerBadge OfIcons(int avatarId, int frameId);   // unknown ids give the default pictures

    void ShowOn(engine::UiComponent& avatar) const;   // an <Avatar>
};

bool IsAutoChess();   // the battle on screen

// Returns the pirates and the sea monsters of a side of the battle on screen.
LineUp CrewOf(ECamp camp);

// Fills a <HeroCard>, without its chip progress.
void SetHeroLab(engine::UiComponent& card, const HeroData& hero);
// Fills a list of <XCommon.SmallHero>.
void SetHeroList(engine::List& list, const LineUp& heroes);

// A price is red while the player can't pay it.
void SetPrice(engine::TextField& text, int price, bool isAffordable);

// Moves an object so that its pivot lies on a point of its parent.
void PlacePivotAt(engine::UiObject& object, engine::Vector2 point);

// Shows "XGame/Effects/" + `path` in a graph. It also plays while the battle stands still.
void AttachEffect(engine::Graph& holder, std::string_view path, float scale);
// The same, starting it again if it is there already.
void ReplayEffect(engine::Graph& holder, std::string_view path, float scale);

// Lets a battle go on that the tutorial has paused.
void ResumeCombatSpeed();

// Asks whether the player wants to watch a video, and shows it. `onRewarded` runs if he has earned the reward and
// `life` has not ended meanwhile.
void OfferAd(std::string question, engine::Life& life, engine::Callback<void()> onRewarded);

}   // namespace game::battle
