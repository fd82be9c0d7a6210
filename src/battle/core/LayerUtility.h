/*
 * Looks up a layer's index by name on each call and stores nothing here, so the strings must match
 * the scene's layer names exactly.
 */
#pragma once

#include "engine/scene/Scene.h"

// The indexes of the battle's physics layers.
namespace game::battle::LayerUtility {

inline int PlayerLayer() { return engine::Scene::LayerIndex("Player"); }
inline int HeroLayer() { return engine::Scene::LayerIndex("Hero"); }
// The layer's name differs from the function's: monsters are on "Enemy".
inline int MonsterLayer() { return engine::Scene::LayerIndex("Enemy"); }
inline int PetLayer() { return engine::Scene::LayerIndex("Pet"); }
inline int PlayerBulletLayer() { return engine::Scene::LayerIndex("PlayerBullet"); }
inline int EnemyBulletLayer() { return engine::Scene::LayerIndex("EnemyBullet"); }
inline int SpeEnemyBulletLayer() { return engine::Scene::LayerIndex("SpeEnemyBullet"); }
inline int ObstacleLayer() { return engine::Scene::LayerIndex("Obstacle"); }
// Here too the names differ: the layer is "Wall", not "AirWall".
inline int AirWallLayer() { return engine::Scene::LayerIndex("Wall"); }

// Nothing in the game calls this yet.
inline int SummonLayer() { return engine::Scene::LayerIndex("Summon"); }

}   // namespace game::battle::LayerUtility
