#pragma once

#include <string>
#include <string_view>

// Where the assets of the city and of the battle are stored.
namespace game::CommonTools {

inline std::string EffectPath(std::string_view path) { return std::string("Main/Effects/").append(path); }
inline std::string PrefabPath(std::string_view path) { return std::string("Main/Prefabs/").append(path); }
inline std::string TexturePath(std::string_view path) { return std::string("Main/Texture/").append(path); }

inline std::string BattleEffectPath(std::string_view path) { return std::string("XGame/Effects/").append(path); }
inline std::string BattlePrefabPath(std::string_view path) { return std::string("XGame/Prefabs/").append(path); }
inline std::string BattleTexturebPath(std::string_view path) { return std::string("XGame/Texture/").append(path); }
inline std::string AIOpponentPath(std::string_view path) { return BattlePrefabPath("Others/").append(path); }

}   // namespace game::CommonTools
