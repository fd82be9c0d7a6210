#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/math/Vector.h"
#include "framework/table/CfgArray.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace game {
struct XWaveCfg;
}

// Small helpers of the battle. Those that need entities are in entity/AttributeChange.h and entity/ArcMove.h.
namespace game::battle::XCommonTools {

// The width and height of the screen in world units, as last measured.
engine::Vector2 ScreenWorldSize();
void UpdateScreenWorldSize();

// Mirrors the child "FollowEffectRoot" so that it faces the way the model does.
void UpdateFollowEffectRootDir(engine::Node* displayObject);

engine::Vector3 AmendPosInSreen(engine::Vector3 position);   // keeps x within ±4

// Nothing in the game calls these yet.

engine::Vector3 GetRoundRandomPos(engine::Vector3 position, float radius);   // anywhere in the disc
engine::Vector3 GetRoundRandomPos2(engine::Vector3 position, float maxRadius, float minRadius);
std::string Vector3IntToString(int x, int y, int z);

// Rows that don't have three entries give zeros.
std::vector<KFValue> FormatKFValue(CfgArray<CfgArray<int>> rows);
std::vector<KFValue> FormatKFValue(CfgArray<CfgArray<float>> rows);

// Returns nullopt for an unknown level.
std::optional<std::vector<const XWaveCfg*>> GetLevelWaves(int levelId);

// Shifts weight from quality 0 to qualities 1 to 3 as luck grows. `luckyConst` has five entries.
int GetWeight(int baseWeight, int lucky, CfgArray<int> luckyConst, int index);

// Appends the text of the last entry of a piece of equipment's Special column, if there is one.
void AddSpecialDes(CfgArray<int> special, std::vector<std::string>& texts);

// Returns the milliseconds since 1970 on the device's local clock.
std::string GetUtcNowTimeStamp();

}   // namespace game::battle::XCommonTools
