/*
 * Hands out monsters, summons, map entities, drops and effect nodes from pools and takes them
 * back. For the three entity kinds, a create call looks up the table row, gets an entity from the
 * pool under the row's MonsterName, moves it below a show root, activates it and registers it by
 * InsID. A release undoes the registration first and parks the entity only if it was registered.
 * The registry owns the entities through Own, so pools and maps hold plain pointers. The other
 * things are nodes kept in a NodePool, which go back without an InsID.
 */
#include "battle/entity/EntityPools.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/PathConfig.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityFactory.h"
#include "battle/entity/MapEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/drop/CollectShow.h"
#include "battle/entity/drop/DropItemNew.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/entity/state/SummonStateComponent.h"
#include "engine/scene/Scene.h"
#include "framework/extension/SceneObject_Extension.h"
#include "framework/table/Rows.h"
#include "tables/XMonsterCfg.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

namespace game::battle {
namespace {

using engine::Node;

// The name is the pool key, so a row without one is refused like a missing row. The throw comes
// before a create call has touched a pool or a map.
const XMonsterCfg& RowOf(int monsterId) {
    const XMonsterCfg* row = FindRow<XMonsterCfg>(monsterId);
    if (!row || row->MonsterName.empty())
        throw std::runtime_error("XMonsterCfg has no named row " + std::to_string(monsterId));
    return *row;
}

void PutUnder(CombatEntity& entity, const engine::Ref<Node>& parent) {
    if (entity.EntityObj) ResetParent(*entity.EntityObj, parent.Get());
}

// A parked entity is hidden, so that the engine neither ticks nor animates it.
template <class T, class Pool>
void Park(T& entity, Pool& pool, const engine::Ref<Node>& hideRoot) {
    // The entity goes under the hide root before its life ends, and into the pool last, since from
    // then on it may be handed out again. The key is read from Config after OnRelease, so an
    // OnRelease override must leave Config set.
    PutUnder(entity, hideRoot);
    entity.OnRelease();
    if (entity.EntityObj) entity.EntityObj->SetShown(false);
    pool.Release(entity.Config->MonsterName, &entity);
}

template <class T>
std::vector<T*> LastFirst(const engine::OrderedMap<int, T*>& entities) {
    // The list is separate from the map, so the callers can release entities, and thereby remove
    // map entries, while they walk it.
    std::vector<T*> list = entities.Values();
    std::ranges::reverse(list);
    return list;
}

// Returns the object of a component that the factory makes, hidden.
template <auto Create>
auto& GetPooled(NodePool& pool, const engine::Ref<Node>& parent) {
    const auto make = [](Node& parking) -> Node& {
        Node& made = Create().Object();
        made.SetParent(&parking, false);
        return made;
    };
    // The address of the pool is passed where GetShape passes that of a path: one such pool holds
    // a single kind of object. The object is still hidden on return, so that the caller can fill
    // it before showing it.
    return *pool.Get(&pool, make, parent.Get()).template Get<std::remove_reference_t<decltype(Create())>>();
}

Node& GetShape(NodePool& pool, const std::string& path) {
    // The address of the path is passed, not its text, so the string has to stay where it is
    // between calls. Both callers keep theirs in a function static.
    Node& shape = pool.Get(&path, [&](Node& parking) -> Node& {
        Node& made = EntityFactory::CreateEffectSkeleton(path);
        made.SetParent(&parking, false);
        return made;
    });
    shape.SetShown(true);
    return shape;
}

}   // namespace

// The hide nodes are taken from the registry's Roots, which must exist by now. The callbacks
// capture both this object and the registry, so this object may not move and the registry must
// outlive its use.
EntityManager::Pools::Pools(EntityManager& registry)
    : Monsters(CallsFor(registry, EntityFactory::CreateMonster)),
      Summons(CallsFor(registry, EntityFactory::CreateSummon)),
      MapEntities(CallsFor(registry, EntityFactory::CreateMapEntity)),
      Drops("DropItemNew", registry.Roots.Drop.Hide.Get()),
      EarnFloating("EarnFloating", registry.Roots.EarnFloating.Hide.Get()),
      Shapes("Shapes", registry.Roots.Public.Get()) {}

template <class T>
PoolCalls<T*, std::string_view, BaseBattle&, const XMonsterCfg&> EntityManager::Pools::CallsFor(
    EntityManager& registry, std::unique_ptr<T> (*create)(BaseBattle&, const XMonsterCfg&)) {
    // Create passes the new entity to Own, which keeps the unique_ptr and gives the pool a bare
    // pointer. The name argument is ignored because the row already says what to build.
    return {
        .Create = [&registry, create](std::string_view, BaseBattle& battle,
                                      const XMonsterCfg& row) { return registry.Own(create(battle, row)); },
        .OnGet = {},
        .Release = {},
        // The entity itself stays in memory until the scene ends.
        .OnDestroy =
            [this](T*& entity) {
                // Once the registry has disposed of the entities itself, a second OnDispose on the
                // same entity would be wrong, so the callback does nothing.
                if (IsClosed) return;
                entity->OnDispose();
                entity->Clear();
            },
    };
}

MonsterEntity& EntityManager::CreateMonster(BaseBattle& battle, ECamp camp, int monsterId, engine::Vector3 pos,
                                            std::span<const KFValue> kvs, std::span<const float> powerUp) {
    const XMonsterCfg& row = RowOf(monsterId);
    MonsterEntity& monster = *_pools->Monsters.Get(row.MonsterName, battle, row);

    // This is a reference into the map, so the assignment below stores the new node for the next
    // monster of the same model. The test also covers a stored node that no longer exists.
    engine::Ref<Node>& typeRoot = _pools->MonsterTypeRoots[row.MonsterModel];
    if (!typeRoot)
        typeRoot =
            engine::Scene::Create(std::string("MONSTERTYPE_").append(row.MonsterModel), Roots.Monster.Show.Get());
    PutUnder(monster, typeRoot);
    // OnActive receives the InsID for this life. Registering and naming the monster both use it,
    // so they have to follow.
    monster.OnActive(battle, row, pos, camp, battle.GetInsID(camp));
    // Assigning replaces whatever values a reused monster still had from its previous life.
    monster.Kvs.assign(kvs.begin(), kvs.end());
    monster.SetPowerUp(powerUp);
    Monsters.Set(monster.InsID, &monster);
    // For a camp named Player and InsID 7 the object is called MPlayer_7.
    monster.EntityObj->SetName(std::string("M").append(engine::NameOf(camp)) + "_" + std::to_string(monster.InsID));

    // These two run once the monster is registered, so code they trigger can already find it by
    // its InsID.
    monster.InitSkillCD();
    monster.OnCreated();
    return monster;
}

void EntityManager::PreloadMonsters(BaseBattle& battle, int monsterId, int count) {
    const XMonsterCfg& row = RowOf(monsterId);
    for (int i = 0; i < count; ++i) {
        // The factory is called directly, since taking from the pool and giving back in turn would
        // reuse the same monster. A count of 3 thus adds three. They have had no life yet, so they
        // are hidden and pooled here without the OnRelease that Park would call.
        MonsterEntity* monster = Own(EntityFactory::CreateMonster(battle, row));
        monster->EntityObj->SetShown(false);
        PutUnder(*monster, Roots.Monster.Hide);
        _pools->Monsters.Release(row.MonsterName, monster);
    }
}

void EntityManager::ReleaseMonster(MonsterEntity* monster) {
    // The result of Remove is the guard: null or an already released monster is ignored, so
    // nothing enters the pool twice. During OnRelease the monster can no longer be found in the
    // map.
    if (monster && Monsters.Remove(monster->InsID)) Park(*monster, _pools->Monsters, Roots.Monster.Hide);
}

void EntityManager::ReleaseAllMonster() {
    for (MonsterEntity* monster : LastFirst(Monsters)) ReleaseMonster(monster);
}

void EntityManager::ReleaseAllMonsterExtBoss() {
    ReleaseAllMonster();
    ReleaseAllSummon();
}

void EntityManager::SetCampAllMonsterDead(ECamp camp) {
    // Each id is looked up again, because one monster's death may have removed another from the
    // map.
    for (int insID : Monsters.Keys()) {
        MonsterEntity* monster = Monsters.Get(insID);
        if (!monster || monster->Camp != camp) continue;
        monster->SetCanWalk(false);
        monster->SetDead();
    }
}

// Covers both camps, and summons as well as monsters. Entities that vanish through an earlier
// state change are skipped by the repeated lookup.
void EntityManager::SetMonsterState(StateType type) {
    for (int insID : Monsters.Keys())
        if (MonsterEntity* monster = Monsters.Get(insID)) monster->StateComponent->SetState(type);
    for (int insID : Summons.Keys())
        if (SummonEntity* summon = Summons.Get(insID)) summon->StateComponent->SetState(type);
}

// Hides nothing by itself: the entities stay registered and only enter the Waiting state.
void EntityManager::SetAllMonsterHide() { SetMonsterState(StateType::Waiting); }

// Sets the state directly and does not call SetDead, unlike SetCampAllMonsterDead, which also
// keeps to one camp.
void EntityManager::SetAllMonsterDie() { SetMonsterState(StateType::Death); }

void EntityManager::ShowMonsterEventFlag(bool isShow) {
    // Both loops walk the live maps, so ShowEventFlag must not create or release entities.
    for (const auto& [insID, monster] : Monsters) monster->ShowEventFlag(isShow);
    for (const auto& [insID, summon] : Summons) summon->ShowEventFlag(isShow);
}

void EntityManager::TickMonsterTimeCD(int time) {
    engine::RecycledVector<int> insIDs;   // a copy, since an action may release monsters
    for (const auto& [insID, monster] : Monsters) insIDs.push_back(insID);
    // A monster released by an earlier action is no longer found and is skipped. One created
    // meanwhile is not in the list and first ticks on the next call.
    for (int insID : insIDs)
        if (MonsterEntity* monster = Monsters.Get(insID)) monster->TickTimeCD(time);
}

// Reaching the maximum already counts as the limit. If it were 100 with 95 monsters present, a num
// of 4 would give false and 5 would give true.
bool EntityManager::MonsterLimit(int num) const { return num + GetMonsterNum() >= XGameConfig::Wave::MaxMonsterCount; }

// Dead monsters that are still registered are included. The pointers refer to pooled objects, so
// they should not be kept beyond a release.
engine::RecycledVector<MonsterEntity*> EntityManager::GetMonstersByCamp(ECamp camp) const {
    engine::RecycledVector<MonsterEntity*> monsters;
    for (const auto& [insID, monster] : Monsters)
        if (monster->Camp == camp) monsters.push_back(monster);
    return monsters;
}

// Also true when the camp has no monsters. One that is dead but not yet released does not hold the
// answer back.
bool EntityManager::IsMonsterAllDead(ECamp camp) const {
    for (const auto& [insID, monster] : Monsters)
        if (monster->Camp == camp && !monster->IsDead()) return false;
    return true;
}

// Here a monster counts until it is released, as IsDead is not asked: a listed one that is still
// playing its death animation gives false. An empty list gives true.
bool EntityManager::CheckTargetMonsterTypeAllDie(ECamp camp, std::span<const int> monsterIDs) const {
    for (const auto& [insID, monster] : Monsters)
        if (monster->Camp == camp && std::ranges::count(monsterIDs, monster->Config->ID) > 0) return false;
    return true;
}

SummonEntity& EntityManager::CreateSummon(int monsterId, engine::Vector3 pos, HeroEntity* summoner) {
    const XMonsterCfg& row = RowOf(monsterId);
    SummonEntity& summon = *_pools->Summons.Get(row.MonsterName, *_context.Battle(), row);
    PutUnder(summon, Roots.Summon.Show);
    summon.OnActive(row, pos, summoner);
    // Undoes the hiding done by Park, after OnActive has set the summon up for its new life.
    summon.EntityObj->SetShown(true);
    Summons.Set(summon.InsID, &summon);
    return summon;
}

void EntityManager::ReleaseSummon(SummonEntity* summon) {
    if (summon && Summons.Remove(summon->InsID)) Park(*summon, _pools->Summons, Roots.Summon.Hide);
}

void EntityManager::ReleaseAllSummon() {
    for (SummonEntity* summon : LastFirst(Summons)) ReleaseSummon(summon);
}

// Map entities share the summons' scene roots but have their own pool and map, so ReleaseAllSummon
// leaves them alone.
MapEntity& EntityManager::CreateMapEntity(int monsterId, engine::Vector3 pos) {
    const XMonsterCfg& row = RowOf(monsterId);
    MapEntity& entity = *_pools->MapEntities.Get(row.MonsterName, *_context.Battle(), row);
    PutUnder(entity, Roots.Summon.Show);
    entity.OnActive(row, pos);
    entity.EntityObj->SetShown(true);
    MapEntities.Set(entity.InsID, &entity);
    return entity;
}

void EntityManager::ReleaseMapEntity(MapEntity* entity) {
    if (entity && MapEntities.Remove(entity->InsID)) Park(*entity, _pools->MapEntities, Roots.Summon.Hide);
}

void EntityManager::ReleaseAllMapEntity() {
    for (MapEntity* entity : LastFirst(MapEntities)) ReleaseMapEntity(entity);
}

DropItemNew& EntityManager::CreateDropItemNew(const DropItemNewInfo& info) {
    DropItemNew& drop = GetPooled<EntityFactory::CreateDropItemNew>(_pools->Drops, Roots.Drop.Show);
    // The drop is filled while still hidden, so that a reused one doesn't show its former
    // contents.
    drop.Init(info);
    drop.Object().SetShown(true);
    DropItemNewList.push_back(&drop);
    return drop;
}

void EntityManager::ReleaseDropItemNew(DropItemNew& drop) {
    // A drop that is not in the list has been released before or was never handed out here.
    // Stopping now keeps OnRelease and the pool from seeing it twice.
    if (std::erase(DropItemNewList, &drop) == 0)
        return engine::Log(engine::LogLevel::Warning, "对象池中已有此对象，重复回收无效！");
    drop.OnRelease();
    NodePool::Release(drop.Object());
}

Node& EntityManager::ShowEarnFloating(std::string_view sprite, std::string_view text, engine::Vector3 pos) {
    CollectShow& marker = GetPooled<EntityFactory::CreateEarnFloating>(_pools->EarnFloating, Roots.EarnFloating.Show);
    // The marker returns itself to the pool when it finishes, and no list records it. Callers must
    // not hold on to the returned node after that.
    marker.OnFinished = [](CollectShow& finished) { NodePool::Release(finished.Object()); };
    marker.SetContent(sprite, text);
    marker.SetPos(pos);
    marker.OnGetPool();
    return marker.Object();
}

Node& EntityManager::GetCicadaPupa() {
    // Built on the first call and then kept, which gives GetShape the fixed address it needs.
    static const std::string path = PathConfig::GetCicadaPupaPath();
    return GetShape(_pools->Shapes, path);
}

void EntityManager::ReleaseCicadaPupa(Node* object) {
    if (object) NodePool::Release(*object);
}

Node& EntityManager::GetSheepSkeleton() {
    static const std::string path = PathConfig::GetSheepPath();
    return GetShape(_pools->Shapes, path);
}

void EntityManager::ReleaseSheep(Node* object) {
    if (object) NodePool::Release(*object);
}

}   // namespace game::battle
