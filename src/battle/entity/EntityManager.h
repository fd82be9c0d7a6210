#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/EntityRoots.h"
#include "battle/entity/state/StateType.h"
#include "engine/core/Recycling.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/math/Vector.h"

#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {
struct HeroData;
}

namespace game::battle {

class BaseBattle;
class BattleBlock;
class BattleContext;
class CaptainEntity;
class CombatEntity;
class DropItemNew;
class HeroEntity;
class MapEntity;
class MonsterEntity;
class OpponentEntity;
class PlayerEntity;
class SummonEntity;
struct DropItemNewInfo;

// The registry and owner of all entities of a battle scene: battle.Entities(). Monsters, summons and map entities are
// pooled, and a removed hero is retired. No entity is freed before the scene ends, so a pointer never dangles, but it
// may point at another life: keep an EntityRef.
//
// Hits and events change the maps below. Walk a copy whenever the walk can hurt, kill or create anybody.
class EntityManager {
public:
    using HeroMap = engine::OrderedMap<int, HeroEntity*>;   // by InsID

    explicit EntityManager(BattleContext& context);
    ~EntityManager();

    // Sides and captains. The look-ups return null for an unknown owner.
    void InitPlayerEntitys(BaseBattle& battle);
    PlayerEntity* GetPlayerEntityByInsID(int insID) const;
    CaptainEntity* CreateCaptain(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp, int insID);
    CaptainEntity* FindCaptain(int insID) const { return _captains.Get(insID); }

    // Heroes. One on a template cell is not registered. Returns null if the tables don't know the hero.
    HeroEntity* CreateHero(BaseBattle& battle, BattleBlock& block, std::shared_ptr<HeroData> heroData, ECamp camp,
                           int lv, int insID);
    void DestroySingleHero(int insID, HeroEntity& hero);
    void OnDestroyHeros();
    void SetHerosCamp(BaseBattle& battle, int combatInsID, ECamp camp);
    const HeroMap& GetHerosByCamp(ECamp camp) const;   // in the battle on screen
    const HeroMap& GetHeros(int insID) const;          // empty for an owner without heroes

    // Monsters. A dead one stays registered until its death animation is over. Throws for an unknown row.
    MonsterEntity& CreateMonster(BaseBattle& battle, ECamp camp, int monsterId, engine::Vector3 pos,
                                 std::span<const KFValue> kvs = {}, std::span<const float> powerUp = {});
    // Builds so many more monsters for the pool, so that a wave need not.
    void PreloadMonsters(BaseBattle& battle, int monsterId, int count);
    void ReleaseMonster(MonsterEntity* monster);   // ignores null and one that is not registered
    void ReleaseAllMonster();
    void SetCampAllMonsterDead(ECamp camp);
    void TickMonsterTimeCD(int time);
    int GetMonsterNum() const { return int(Monsters.size()); }
    bool MonsterLimit(int num) const;   // whether `num` more would be too many
    engine::RecycledVector<MonsterEntity*> GetMonstersByCamp(ECamp camp) const;
    bool IsMonsterAllDead(ECamp camp) const;

    // Summons and map entities.
    void ReleaseSummon(SummonEntity* summon);
    void ReleaseMapEntity(MapEntity* entity);

    // Drops, and the floating texts of earnings. `sprite` is a picture of the package Common.
    DropItemNew& CreateDropItemNew(const DropItemNewInfo& info);
    void ReleaseDropItemNew(DropItemNew& drop);
    engine::Node& ShowEarnFloating(std::string_view sprite, std::string_view text, engine::Vector3 pos);

    // All heroes, monsters and summons.
    void StopAllAnimation();
    void SetActive(bool active);

    // Ends the tasks and subscriptions of all entities, then disposes of them. The destructor frees them.
    void Dispose();

    // Only the registry changes these.
    const EntityRoots Roots;
    PlayerEntity* Player = nullptr;
    engine::OrderedMap<int, OpponentEntity*> Opponents;   // by the combatant's InsID
    engine::OrderedMap<int, HeroMap> Heros;               // by the owner's InsID
    engine::OrderedMap<int, MonsterEntity*> Monsters;     // by InsID; elites and bosses too
    engine::OrderedMap<int, SummonEntity*> Summons;
    engine::OrderedMap<int, MapEntity*> MapEntities;
    std::vector<DropItemNew*> DropItemNewList;

    // Nothing in the game calls these yet.
    PlayerEntity* GetEntityByCamp(ECamp camp) const;    // in the battle on screen
    CaptainEntity* GetCaptainEntity(int insID) const;   // logs a missing one
    HeroEntity* CreateTower(std::shared_ptr<HeroData> heroData, ECamp camp, int lv);
    engine::Node& CreateBlock(engine::Vector2 pos);
    float GetHeroMaxRateOfFightToGridCount();   // the best attack of the player's line-up; -1 without one
    void ReleaseAllMonsterExtBoss();            // the summons too
    void SetMonsterState(StateType type);       // the summons too
    void SetAllMonsterHide();
    void SetAllMonsterDie();
    void ShowMonsterEventFlag(bool isShow);
    // Whether the camp has no registered monster of these rows, dead or alive.
    bool CheckTargetMonsterTypeAllDie(ECamp camp, std::span<const int> monsterIDs) const;
    // These two throw for an unknown row.
    SummonEntity& CreateSummon(int monsterId, engine::Vector3 pos, HeroEntity* summoner);
    MapEntity& CreateMapEntity(int monsterId, engine::Vector3 pos);
    void ReleaseAllSummon();
    void ReleaseAllMapEntity();
    // The shapes that monsters can be turned into.
    engine::Node& GetCicadaPupa();
    void ReleaseCicadaPupa(engine::Node* object);
    engine::Node& GetSheepSkeleton();
    void ReleaseSheep(engine::Node* object);
    void OnPauseBattle();
    void OnUnPauseBattle();
    void StartAllAnimation();

private:
    struct Pools;

    template <class T>
    T* Own(std::unique_ptr<T> entity);
    void Retire(HeroEntity& hero);
    std::vector<CombatEntity*> Fighters() const;
    void SetMoving(bool isMoving);

    BattleContext& _context;
    std::vector<std::unique_ptr<CombatEntity>> _owned;
    engine::OrderedMap<int, CaptainEntity*> _captains;   // by the owner's InsID
    std::unique_ptr<Pools> _pools;
    float _heroMaxAttack = -1;
};

}   // namespace game::battle
