/*
 * Owns one battle at a time and passes the scene's calls on to the managers and the BattleManager.
 * After CreateGameManager come CreateBattle, LoadBattle and EnterBattle; then Tick and PhysicsTick
 * run until ExitBattle, and OnDispose frees the whole. Where a call goes to both, the managers
 * take it before the battle, while ExitBattle walks them in reverse. A paused battle state holds
 * back both ticks.
 */
#include "battle/flow/GameManager.h"

#include "battle/board/InputManager.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/effect/DamageTextManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/SkillCards.h"
#include "battle/flow/AutoBattleManager.h"
#include "battle/flow/MainBattle.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/PerRun.h"
#include "engine/core/collection/Reversed.h"
#include "engine/core/collection/StableSort.h"
#include "engine/render/Camera.h"
#include "net/MatchDataManager.h"

namespace game::battle {
namespace {

engine::PerRun<std::unique_ptr<GameManager>> owned;
GameManager* current = nullptr;

void SetPostEffect(bool isEnable) {
    if (engine::Camera* camera = engine::Camera::Main()) camera->PostEffects = isEnable;
}

}   // namespace

GameManager* GameManager::Ins() { return current; }

MainBattle* GameManager::Battle() {
    // Both pointers are checked, since the constructor publishes `current` before `_battleManager`
    // exists.
    return current && current->_battleManager ? current->_battleManager->Main() : nullptr;
}

GameManager& GameManager::CreateGameManager(CombatType type) {
    // An older battle has to go first. Otherwise the assignment below would destroy it after the
    // new constructor had set `current`, and the old destructor would null that pointer again.
    OnDispose();
    *owned = std::make_unique<GameManager>(type);
    // Counted at the creation, so a game that is left early counts as well.
    if (type == CombatType::AutoChess) GetData<PlayerDB>().AutoChessPlayTimes += 1;
    return *current;
}

void GameManager::OnDispose() {
    if (current) owned->reset();
}

GameManager::GameManager(CombatType type) {
    // Set before the managers are built, so that Ins() already works in their constructors.
    current = this;
    ConfigManagers();
    if (type == CombatType::AutoChess)
        _battleManager = std::make_unique<AutoBattleManager>();
    else
        _battleManager = std::make_unique<BattleManager>(type);
}

GameManager::~GameManager() {
    // The entities go before the managers, since they give their effects back.
    for (const auto& manager : _managers) manager->Renew();
    _battleManager->Dispose();
    for (const auto& manager : _managers) manager->Dispose();
    // The BattleManager is freed while the managers still exist, and `current` is nulled last, so
    // Ins() stays valid during all of these destructors.
    _battleManager.reset();
    _managers.clear();
    current = nullptr;
}

void GameManager::PreloadRes() {
    if (!_battleManager) return;
    _battleManager->Messages.ClearMessages();
    _battleManager->Messages.ClearHandlers();
}

void GameManager::CreateBattle(const engine::Args& args) {
    _battleManager->InitBattle();
    _battleManager->CreateBattle(args);
}

engine::Task<> GameManager::LoadBattle() {
    for (const auto& manager : _managers) manager->InitBattle();
    co_await _battleManager->Battle()->Loading();
}

void GameManager::EnterBattle() {
    for (const auto& manager : _managers) manager->EnterBattle();
    _battleManager->Battle()->EnterBattle();
    SetPostEffect(true);
}

void GameManager::Tick() {
    if (IsPause()) return;
    for (const auto& manager : _managers) manager->Tick();
    _battleManager->Tick();
}

void GameManager::PhysicsTick() {
    if (IsPause()) return;
    for (const auto& manager : _managers) manager->PhysicsTick();
    if (BaseBattle* battle = _battleManager->Battle()) battle->PhysicsTick();
}

void GameManager::ExitBattle() {
    SetPostEffect(false);
    // The fight or a window may have left the clock stopped or changed, so the default speed is
    // restored here.
    _battleManager->RefreshTimeSpeed(TimeSpeedState::Default);
    _battleManager->Cards().Rows.Clear();
    PreloadRes();
    CancelTokenManager::Ins().CancelAll();
    // The managers leave in ascending priority, the reverse of the order in which they entered.
    for (const auto& manager : engine::Reversed(_managers)) manager->ExitBattle();
    LocalDataManager::Ins().SetEnabled(true);
    MatchDataManager::Ins().Clear();
}

bool GameManager::IsPause() const { return _battleManager->GetBattleState() == EBattleState::Pause; }

void GameManager::PauseBattle() {
    if (_battleManager->GetBattleState() != EBattleState::Battle) return;
    // Saving is allowed while the battle stands still; UnPauseBattle turns it off again.
    LocalDataManager::Ins().SetEnabled(true);
    for (const auto& manager : _managers) manager->PauseBattle();
    _battleManager->Battle()->PauseBattle();
    _battleManager->PauseBattle();
}

void GameManager::UnPauseBattle() {
    if (!IsPause()) return;
    LocalDataManager::Ins().SetEnabled(false);
    for (const auto& manager : _managers) manager->UnPauseBattle();
    _battleManager->Battle()->UnPauseBattle();
    _battleManager->UnPauseBattle();
}

void GameManager::ConfigManagers() {
    AddManager(std::make_unique<AssetCacheManager>());
    AddManager(std::make_unique<HeroStatisticsManager>());
    AddManager(std::make_unique<EffectManager>());
    AddManager(std::make_unique<DamageTextManager>());
    AddManager(std::make_unique<XBackpackManager>());
    AddManager(std::make_unique<InputManager>());
}

void GameManager::AddManager(std::unique_ptr<BaseManager> manager) {
    _managers.push_back(std::move(manager));
    // Sorting at each insertion keeps the list ready for every pass. The sort is stable, so
    // managers of equal priority keep the order in which ConfigManagers adds them.
    engine::StableSort(_managers, [](const auto& a, const auto& b) { return a->Priority > b->Priority; });
}

}   // namespace game::battle
