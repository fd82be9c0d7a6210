#pragma once

#include "battle/core/BattleDefine.h"

#include <memory>
#include <string_view>

namespace engine {
class Node;
}

namespace game {
struct HeroData;
struct XMonsterCfg;
}   // namespace game

namespace game::battle {

class BaseBattle;
class CaptainEntity;
class CollectShow;
class DropItemNew;
class HeroEntity;
class MapEntity;
class MonsterEntity;
class SummonEntity;

// Builds entities and their scene objects for the registry, which owns them from then on. A missing model is logged
// and replaced by an empty object, so that the battle goes on.
namespace EntityFactory {

// Both come back hidden. They return null when the tables don't know the hero.
std::unique_ptr<CaptainEntity> CreateCaptain(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp,
                                             int ownerInsID);
std::unique_ptr<HeroEntity> CreateHero(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp, int star);

// These three begin to live with OnActive.
std::unique_ptr<MonsterEntity> CreateMonster(BaseBattle& battle, const XMonsterCfg& config);
std::unique_ptr<SummonEntity> CreateSummon(BaseBattle& battle, const XMonsterCfg& config);
std::unique_ptr<MapEntity> CreateMapEntity(BaseBattle& battle, const XMonsterCfg& config);

engine::Node& CreateEffectSkeleton(std::string_view path);   // a full address
DropItemNew& CreateDropItemNew();
CollectShow& CreateEarnFloating();

// Nothing in the game calls this yet.
engine::Node& CreateTile();

}   // namespace EntityFactory

// Makes the components that models name known to the engine.
void RegisterEntityComponents();

}   // namespace game::battle
