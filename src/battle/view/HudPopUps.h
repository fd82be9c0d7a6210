#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "data/hero/HeroQuality.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"

#include <array>
#include <map>
#include <string_view>
#include <vector>

namespace engine {
class UiComponent;
}

namespace game::battle {

// What appears over the HUD for a moment: gains, speech bubbles, the exchange of heroes and a side's line-up.
class HudPopUps {
public:
    explicit HudPopUps(engine::UiComponent& hud) : _hud(hud) {}

    // Lets a label of the HUD's package rise with "+n". The position is in the window.
    void ShowGain(std::string_view label, int num, engine::Vector2 position);
    void ShowHeroTextBubble(std::string_view text, engine::Vector3 worldPos);   // hides older ones that it would cover
    void ShowExchangeHero(const HeroData& mine, const HeroData& enemys);

    // How many heroes a side has on the board, from one star up.
    using StarNums = std::array<int, MaxHeroStar>;
    void ShowLineUp(ECamp camp, const LineUp& crew, const StarNums& starNums);
    // With his name, area and points, below his avatar in the auto-chess lobby.
    void ShowLobbyLineUp(const Combatant& player, const StarNums& starNums, engine::Vector2 avatarPos);
    void HideLineUp();

private:
    engine::UiComponent& SetBattleArray(const LineUp& crew, const StarNums& starNums, std::string_view page,
                                        float anchorX);
    engine::UiComponent& Take(std::string_view item);
    void Return(std::string_view item, engine::UiComponent& part);
    engine::Task<> PlayBubble(engine::UiComponent* bubble);
    engine::Task<> PlayExchange();
    void PlayExchangeEffect(std::string_view effect);

    engine::UiComponent& _hud;
    std::map<std::string_view, std::vector<engine::UiComponent*>> _idle;   // by item; they stay children of the HUD
    std::vector<engine::UiComponent*> _bubbles;                            // on screen, or hidden by a newer one
    int _risingGains = 0;
    engine::Task<> _exchange;
    engine::Life _life;
};

}   // namespace game::battle
