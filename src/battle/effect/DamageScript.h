#pragma once

#include "battle/effect/DamageTxtType.h"
#include "engine/draw/Color.h"
#include "engine/scene/Template.h"

#include <string>
#include <string_view>

namespace engine {
class SpriteRenderer;
}

namespace game::battle {

// Shows the floating texts that have a style of their own: critical hits, misses, shields and buffs. The styles are the
// templates in "XGame/Prefabs/Damage".
class DamageScript : public engine::Component {
public:
    void Preload();
    // `isPlayer` is true for a text over one of the player's heroes.
    void SpawnPopup(engine::Vector3 position, std::string_view text, bool isPlayer, DamageTxtType type,
                    float scale = 1);

    // Nothing in the game calls these yet.

    // The same for a number, in the styles and colours of the digit font.
    void SpawnSpritePopup(engine::Vector3 position, std::string_view text, bool isPlayer, DamageTxtType type);
    // Writes a number as the tags of a digit font: "<sprite=1 color=#FFFFFF>" for each character.
    static std::string StringToSprite(std::string_view number, engine::Color color);
    // Shows a picture of the package Common.
    static void SetIcon(engine::SpriteRenderer* renderer, std::string_view name);

private:
    engine::TemplatePtr _popup, _popupCrit, _player, _playerCrit, _miss, _atkSpeed, _critRate, _energy;
};

}   // namespace game::battle
