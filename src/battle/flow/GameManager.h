#pragma once

#include "battle/core/BaseManager.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"

#include <memory>
#include <vector>

namespace game::battle {

class BattleManager;
class MainBattle;

// The root of a battle. It exists while the battle scene is loaded, owns the managers and the BattleManager, and calls
// them in a fixed order. XScene creates it, and XGameLauncher drives and destroys it.
class GameManager {
public:
    // These return null outside the battle scene.
    static GameManager* Ins();
    static MainBattle* Battle();

    // Creates the managers. CreateBattle follows, once the HUD is connected.
    static GameManager& CreateGameManager(CombatType type);
    // Ends all tasks, listeners and entities of the battle, and frees it.
    static void OnDispose();

    explicit GameManager(CombatType type);
    ~GameManager();

    BattleManager& GetBattleManager() const { return *_battleManager; }

    void PreloadRes();                             // drops the listeners and queued messages of the battle's dispatcher
    void CreateBattle(const engine::Args& args);   // those of the scene
    engine::Task<> LoadBattle();
    void EnterBattle();
    void Tick();
    void PhysicsTick();
    // Stops the fight and turns saving on again. The report and the settlement can still read the battle afterwards.
    // It may be called more than once.
    void ExitBattle();

    // A pause of the battle's state. Windows stop the clock instead: BattleContext::RefreshTimeSpeed.
    bool IsPause() const;

    // Nothing in the game calls these yet.
    void PauseBattle();
    void UnPauseBattle();
    template <class T>
    T* GetMgr() const {
        for (const auto& manager : _managers)
            if (T* found = dynamic_cast<T*>(manager.get())) return found;
        return nullptr;
    }

private:
    void ConfigManagers();
    void AddManager(std::unique_ptr<BaseManager> manager);

    std::vector<std::unique_ptr<BaseManager>> _managers;   // by descending priority
    std::unique_ptr<BattleManager> _battleManager;
};

}   // namespace game::battle
