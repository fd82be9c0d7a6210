/*
 * Turns a text, its type and its side into a floating text of one of eight preloaded styles.
 * Preload has to run before the first popup, since the style pointers are empty until then;
 * DamageTextManager does this when it enters a battle. SpawnPopup holds the table of styles and
 * colours, and SpawnSpritePopup falls back on it for the types it does not colour itself.
 */
#include "battle/effect/DamageScript.h"

#include "engine/assets/Assets.h"
#include "engine/render/FloatingTexts.h"
#include "ui_common/tools/Sprites.h"

#include <fmt/format.h>

namespace game::battle {
namespace {

using engine::Color;

constexpr Color yellow{255, 235, 4, 255}, pink{252, 176, 196, 255}, red{219, 0, 0, 255}, green{0, 255, 0, 255};
constexpr float wordScale = 0.65f;   // "Blocked" and the like say less than a number

engine::TemplatePtr LoadStyle(const std::string& name) {
    engine::TemplatePtr style = engine::Assets::Load<engine::Template>("XGame/Prefabs/Damage/" + name).Share();
    engine::FloatingTexts::Prewarm(style, 2);
    return style;
}

}   // namespace

void DamageScript::Preload() {
    _popup = LoadStyle("Popup");
    _popupCrit = LoadStyle("PopupCrit");
    _player = LoadStyle("Player");
    _playerCrit = LoadStyle("PlayerCrit");
    _miss = LoadStyle("Miss");
    _atkSpeed = LoadStyle("AtkSpeed");
    _critRate = LoadStyle("CritRate");
    _energy = LoadStyle("Energy");
}

void DamageScript::SpawnPopup(engine::Vector3 position, std::string_view text, bool isPlayer, DamageTxtType type,
                              float scale) {
    // The style's own scale multiplies the caller's, so a player's buff text asked for at 0.7 is
    // spawned at 0.7 * 0.8 = 0.56. Without a colour argument the optional stays empty.
    const auto spawn = [&](const engine::TemplatePtr& style, std::optional<Color> color = {}, float styleScale = 1) {
        engine::FloatingTexts::Spawn(style, position, text, color, scale * styleScale);
    };
    // There is no default, and each type has its case. A new DamageTxtType needs one too, or it
    // shows nothing.
    switch (type) {
        case DamageTxtType::Miss:
            return spawn(_miss, isPlayer ? yellow : pink);
        case DamageTxtType::Crit:
            return isPlayer ? spawn(_playerCrit, red) : spawn(_popupCrit, yellow);
        case DamageTxtType::GreenText:
            return isPlayer ? spawn(_popup, green, 0.8f) : spawn(_popup, engine::White);
        case DamageTxtType::AtkSpeed:
            return isPlayer ? spawn(_atkSpeed) : spawn(_atkSpeed, green);
        case DamageTxtType::ParrotEnergy:
            return spawn(_energy);
        case DamageTxtType::CritRate:
            return spawn(_critRate);
        case DamageTxtType::ShieldHP:
            return spawn(_popup, engine::White, wordScale);
        // These three share one look. For the player's heroes it has its own template in red,
        // while the other side uses the general popup in white.
        case DamageTxtType::Normal:
        case DamageTxtType::Hemophagia:
        case DamageTxtType::Seckill:
            return isPlayer ? spawn(_player, red) : spawn(_popup, engine::White);
    }
}

std::string DamageScript::StringToSprite(std::string_view number, Color color) {
    // Places of the signs in the digit font. A character that is not listed stands for itself, so
    // digits keep their own value: "-1.5K" becomes the sprites 10, 1, 15, 5 and 12.
    constexpr std::pair<char, int> signs[] = {{'-', 10}, {'+', 11}, {'K', 12}, {'M', 13},
                                              {'B', 14}, {'.', 15}, {'T', 18}};
    std::string tags;
    for (const char character : number) {
        std::string index(1, character);
        for (const auto& [sign, place] : signs)
            if (sign == character) index = std::to_string(place);
        // The colour is written as two hex digits for each channel, and its alpha is left out.
        tags += fmt::format("<sprite={} color=#{:02X}{:02X}{:02X}>", index, color.R, color.G, color.B);
    }
    return tags;
}

void DamageScript::SpawnSpritePopup(engine::Vector3 position, std::string_view text, bool isPlayer,
                                    DamageTxtType type) {
    // Healing and misses have one colour here, whichever side they belong to. Among the rest only
    // critical hits keep their type; the others are drawn as Normal.
    if (type == DamageTxtType::Hemophagia)
        engine::FloatingTexts::Spawn(_popup, position, text, green);
    else if (type == DamageTxtType::Miss)
        engine::FloatingTexts::Spawn(_miss, position, text, yellow);
    else
        SpawnPopup(position, text, isPlayer, type == DamageTxtType::Crit ? type : DamageTxtType::Normal);
}

void DamageScript::SetIcon(engine::SpriteRenderer* renderer, std::string_view name) {
    if (renderer && !name.empty()) CommonTools::SetSpriteByUI(*renderer, "Common", name, {10, 10});
}

}   // namespace game::battle
