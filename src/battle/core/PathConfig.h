/*
 * Builds the paths of the battle's prefabs, effects and combat atlas as strings. Each helper joins
 * a relative path to the root that BattlePrefabPath, BattleEffectPath or TexturePath supplies, and
 * nothing here checks that an asset exists.
 */
#pragma once

#include "ui_common/tools/AssetPaths.h"

// The addresses of the battle's fixed assets.
namespace game::battle::PathConfig {

using CommonTools::BattleEffectPath, CommonTools::BattlePrefabPath;

// The key is a bare name: "A1" gives BulletGroup/A1.prefab below the battle's prefab root.
inline std::string GetBuiltGroupPath(std::string_view key) {
    return BattlePrefabPath("BulletGroup/").append(key).append(".prefab");
}
// No extension is added to the model name, unlike the key above.
inline std::string GetHeroModelPath(std::string_view model) { return BattlePrefabPath("Heros/").append(model); }
inline std::string GetMonsterModelPath(std::string_view model) { return BattlePrefabPath("Monsters/").append(model); }
inline std::string GetEventFlagPath() { return BattlePrefabPath("Others/EventFlag.prefab"); }
inline std::string GetCombatAtlasPath() { return CommonTools::TexturePath("Atlas/Combat.spriteatlas"); }

// Nothing in the game calls these yet.
inline std::string GetWeaponPath(std::string_view name) {
    return BattlePrefabPath("Weapons/").append(name).append(".prefab");
}
inline std::string GetCicadaPupaPath() { return BattlePrefabPath("Monsters/Monster1009"); }
inline std::string GetSheepPath() { return BattlePrefabPath("ShapeShift/Sheep"); }
inline std::string GetFootprintPath() { return BattlePrefabPath("Others/Foots.prefab"); }
inline std::string GetShadowPath(int star) {
    // Any star other than 2, 3 or 4 falls through to white, so 1 and 5 look the same.
    const char* color = star == 2 ? "blue" : star == 3 ? "purple" : star == 4 ? "orange" : "white";
    return BattleEffectPath("Shadow/Area_generic_").append(color).append(".prefab");
}

}   // namespace game::battle::PathConfig
