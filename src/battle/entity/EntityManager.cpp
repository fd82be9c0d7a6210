/*
 * Creates, registers and retires the entities of a battle scene. New entities come from
 * EntityFactory and pass to the registry through Own, and the maps then hold plain pointers for
 * look-up. InitPlayerEntitys comes first, since captains may credit coins to their side's entity.
 * Removal takes an entity out of its map but leaves it in memory, and Dispose shuts everything
 * down once. Pausing, activity and movement are switched for all fighters through one snapshot of
 * the maps.
 */
#include "battle/entity/EntityManager.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityFactory.h"
#include "battle/entity/EntityPools.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/move/MoveComponent.h"
#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "engine/core/collection/Reversed.h"
#include "engine/scene/Scene.h"

namespace game::battle {
namespace {

using engine::Node;
using engine::Scene;

// Finds the child or creates it, so that all heroes of one owner gather under a single node named
// after his InsID.
Node& ChildNamed(Node& parent, std::string_view name) {
    Node* child = parent.Child(name);
    return child ? *child : Scene::Create(name, &parent);
}

// The captain takes the place of his side's treasure.
void PlaceCaptain(CaptainEntity& captain, bool isBottom) {
    // If the group or its treasure is not in the scene, the captain stays where he is.
    const Node* group = Scene::Find(isBottom ? "GroupPlayer" : "GroupEnemy");
    Node* treasure = group ? group->Child("Treasure") : nullptr;
    if (!treasure) return;
    treasure->SetShown(false);
    captain.EntityObj->SetPosition(treasure->Position() + XGameConfig::Combat::CaptainBornOffsetPos);
}

}   // namespace

EntityManager::EntityManager(BattleContext& context) : _context(context), _pools(std::make_unique<Pools>(*this)) {}

EntityManager::~EntityManager() { Dispose(); }

void EntityManager::InitPlayerEntitys(BaseBattle& battle) {
    // Each side's entity is stored before its cards are told about it, so a look-up by InsID
    // already works there.
    Player = Own(std::make_unique<PlayerEntity>(battle, _context.PlayerData));
    _context.Cards().OnPlayerCreated(_context.PlayerData.InsID);
    for (Opponent* opponent : _context.Opponents.GetOpponents()) {
        Opponents.Set(opponent->InsID, Own(std::make_unique<OpponentEntity>(battle, *opponent)));
        _context.Cards().OnPlayerCreated(opponent->InsID);
    }
}

PlayerEntity* EntityManager::GetPlayerEntityByInsID(int insID) const {
    return insID == _context.PlayerData.InsID ? Player : Opponents.Get(insID);
}

CaptainEntity* EntityManager::CreateCaptain(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp,
                                            int insID) {
    CaptainEntity* captain = Own(EntityFactory::CreateCaptain(battle, std::move(heroData), camp, insID));
    // Null means the tables don't know the hero, and then nothing has been registered or placed.
    if (!captain) return nullptr;
    _captains.Set(insID, captain);
    PlaceCaptain(*captain, insID == _context.Battle()->BottomPlayerDataInsID);
    // The bonus is paid once, on creation. The owner's entity must exist by now, or there is
    // nobody to receive the coins.
    if (const int extraCoin = captain->GetAttValue(AttrType::ExtraStartCoin); extraCoin >= 1)
        GetPlayerEntityByInsID(insID)->AddSilverCoin(extraCoin);
    return captain;
}

HeroEntity* EntityManager::CreateHero(BaseBattle& battle, BattleBlock& block, std::shared_ptr<HeroData> heroData,
                                      ECamp camp, int lv, int insID) {
    HeroEntity* hero = Own(EntityFactory::CreateHero(battle, std::move(heroData), camp, lv));
    if (!hero) return nullptr;
    Node& object = *hero->EntityObj;
    object.SetParent(&ChildNamed(*Roots.Player.Show, std::to_string(insID)));
    hero->Quality = 1;
    object.SetPosition(block.Pos.WithZ());
    object.SetShown(block.Visibility);
    // A hero on a template cell is owned but in no map, so pausing, SetActive and
    // DestroySingleHero don't reach it.
    if (block.IsTemplate) return hero;

    hero->BlockIndex = block.Index;
    Heros[insID].Set(hero->InsID, hero);
    block.Battle->GetMapSystem()->AddBlockHeroEntity(camp, &block, *hero);
    // On a hidden cell the hero is registered all the same, but HeroCreated is not raised and his
    // facing is not updated.
    if (!block.Visibility) return hero;

    if (camp == ECamp::Player) block.Battle->HeroCreated(*hero);
    hero->AnimatorComponent->UpdateAnimatorDir();
    if (camp == ECamp::Opponent) block.UpdateStartLvSprite();
    return hero;
}

void EntityManager::DestroySingleHero(int insID, HeroEntity& hero) {
    HeroMap* heroes = Heros.Find(insID);
    // Retires only what was really removed from the map, so a second call for the same hero does
    // nothing.
    if (heroes && heroes->Remove(hero.InsID)) Retire(hero);
}

void EntityManager::OnDestroyHeros() {
    _context.ClearBullets();
    // The cells must not keep heroes who are gone.
    if (MapSystemBase* map = _context.Battle()->GetMapSystem())
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) map->GetTileBlocksByCamp(camp).Clear();
    // Works on copies, since releasing a hero may change the maps, and goes from the last entry to
    // the first. Heros is cleared only afterwards, so a hero being released can still look up the
    // others.
    const std::vector<HeroMap> owners = Heros.Values();
    for (const HeroMap& heroes : engine::Reversed(owners)) {
        const std::vector<HeroEntity*> list = heroes.Values();
        for (HeroEntity* hero : engine::Reversed(list)) Retire(*hero);
    }
    Heros.clear();
}

void EntityManager::SetHerosCamp(BaseBattle& battle, int combatInsID, ECamp camp) {
    // Walks the live map, which is fine as long as the loop only sets fields and adds or removes
    // no hero.
    for (const auto& [insID, hero] : GetHeros(combatInsID)) {
        hero->Battle = &battle;
        hero->Camp = camp;
    }
}

const EntityManager::HeroMap& EntityManager::GetHerosByCamp(ECamp camp) const {
    return GetHeros(_context.Battle()->GetInsID(camp));
}

const EntityManager::HeroMap& EntityManager::GetHeros(int insID) const {
    // One shared empty map, so that a reference can be returned for an owner without heroes.
    static const HeroMap nobody;
    const HeroMap* heroes = Heros.Find(insID);
    return heroes ? *heroes : nobody;
}

void EntityManager::StopAllAnimation() { SetMoving(false); }

void EntityManager::SetActive(bool active) {
    for (CombatEntity* entity : Fighters()) entity->SetActive(active);
}

void EntityManager::Dispose() {
    // Marks the pools closed and returns if they already were, so the destructor may follow an
    // explicit Dispose.
    if (std::exchange(_pools->IsClosed, true)) return;
    // Every entity is renewed before the first is disposed of, so no task or subscription of one
    // reacts to the disposal of another.
    for (const auto& entity : _owned) entity->Renew();
    // By index: nothing should create an entity now, but a component that does must not break the walk.
    for (size_t i = 0; i < _owned.size(); ++i) {
        _owned[i]->OnDispose();
        _owned[i]->Clear();
    }
    // Only the look-ups are emptied. The entities stay in _owned until the destructor, so pointers
    // held elsewhere remain valid until then.
    Player = nullptr;
    Opponents.clear();
    _captains.clear();
    Heros.clear();
    Monsters.clear();
    Summons.clear();
    MapEntities.clear();
    DropItemNewList.clear();
}

PlayerEntity* EntityManager::GetEntityByCamp(ECamp camp) const {
    // Any camp other than Player gives the entity of the top side.
    return camp == ECamp::Player ? Player : _context.Battle()->TopPlayerEntity();
}

CaptainEntity* EntityManager::GetCaptainEntity(int insID) const {
    CaptainEntity* captain = FindCaptain(insID);
    if (!captain) engine::Log(engine::LogLevel::Log, "CaptainEntity GetCaptainEntity insID = ", insID);
    return captain;
}

HeroEntity* EntityManager::CreateTower(std::shared_ptr<HeroData> heroData, ECamp camp, int lv) {
    // A tower is owned but not entered in Heros, so calls that go through the maps don't reach it.
    HeroEntity* tower = Own(EntityFactory::CreateHero(*_context.Battle(), std::move(heroData), camp, lv));
    if (!tower) return nullptr;
    Node& object = *tower->EntityObj;
    object.SetParent(Roots.Player.Show.Get());
    tower->Quality = 1;
    Node* group = Scene::Find(camp == ECamp::Player ? "Group1" : "Group2");
    if (const Node* site = group ? group->FindBelow("Tower") : nullptr) object.SetPosition(site->Position());
    object.SetShown(true);
    return tower;
}

Node& EntityManager::CreateBlock(engine::Vector2 pos) {
    Node& tile = EntityFactory::CreateTile();
    tile.SetPosition(pos.WithZ());
    tile.SetParent(Roots.Player.Show.Get());
    return tile;
}

float EntityManager::GetHeroMaxRateOfFightToGridCount() {
    // A positive result is kept for the life of the registry, so later changes to the line-up
    // don't show. Without one the field stays at -1 and the next call searches again.
    if (_heroMaxAttack > 0) return _heroMaxAttack;
    const BattleHooks& hooks = BattleHooks::Ins();
    for (const auto& hero : hooks.GetAllHeroWithLocation())
        if (const auto attributes = hooks.GetHeroAttributes(hero->Uid, hero->Lv, CombatType::Main))
            _heroMaxAttack = std::max(_heroMaxAttack, attributes->Get(int(AttrType::BasicAtk)));
    return _heroMaxAttack;
}

void EntityManager::OnPauseBattle() {
    StopAllAnimation();
    for (CombatEntity* entity : Fighters()) entity->PauseBattle();
}

void EntityManager::OnUnPauseBattle() {
    StartAllAnimation();
    for (CombatEntity* entity : Fighters()) entity->UnPauseBattle();
}

void EntityManager::StartAllAnimation() { SetMoving(true); }

void EntityManager::Retire(HeroEntity& hero) {
    // The components are released while the scene object still exists. Only the object is
    // destroyed then, and the entity stays in _owned.
    hero.OnRelease();
    if (Node* object = hero.EntityObj.Get()) {
        object->SetShown(false);
        Scene::Destroy(object);
    }
}

// Returns a snapshot, so callers may run code on the fighters that changes the maps. Captains and
// map entities are not part of it.
std::vector<CombatEntity*> EntityManager::Fighters() const {
    std::vector<CombatEntity*> fighters;
    for (const auto& [owner, heroes] : Heros)
        for (const auto& [insID, hero] : heroes) fighters.push_back(hero);
    for (const auto& [insID, monster] : Monsters) fighters.push_back(monster);
    for (const auto& [insID, summon] : Summons) fighters.push_back(summon);
    return fighters;
}

// Sets only the flag in the move component, and skips fighters without one.
void EntityManager::SetMoving(bool isMoving) {
    for (CombatEntity* entity : Fighters())
        if (entity->MoveComp) entity->MoveComp->GameStatePlaying = isMoving;
}

}   // namespace game::battle
