#pragma once

#include "battle/core/BattleContext.h"
#include "engine/core/value/Value.h"

#include <memory>

namespace game::battle {

class MainBattle;
class ShootManager;
class SkillSelectionManager;

// Owns everything of a ladder battle that is not the battle object's own: the combatants, the entities, the cards, and
// the battle object itself. The auto-chess manager derives from it.
class BattleManager : public BattleContext {
public:
    explicit BattleManager(CombatType type = CombatType::Main);
    ~BattleManager() override;

    void InitBattle();
    // `args` are those of the scene. Without any it logs an error and creates no battle.
    void CreateBattle(const engine::Args& args);
    void OnLoadComplete();   // lets StartGame through
    void StartGame() final;
    virtual void Tick();
    // Ends all tasks, systems and entities. Nothing but the destructor may follow.
    virtual void Dispose();

    MainBattle* Main() const { return _mainBattle.get(); }
    SkillSelectionManager& SkillSelection() const { return *_skillSelection; }
    PlayerEntity* GetPlayerEntityByInsID(int insID) const final;
    std::unique_ptr<SkillHolder> MakeSkillHolder() const final;
    void ClearBullets() final;

    void RefreshCaptainSkill() final;
    void ChessShowChange(bool isRoundEnd, int insID) override;

    // For auto-chess: settles all battles of the turn and returns whether the lobby is decided; a side is out.
    virtual bool StopEachRoundOfBattle() { return false; }
    virtual void AIDead(int /*insID*/) {}
    // No turn starts and the computer waits while one auto-chess opponent gives way to the next.
    virtual bool IsChangingOpponent() const { return false; }

    // Nothing in the game calls these yet.
    void PauseBattle();
    void UnPauseBattle();
    void ExitBattle();   // ends a battle that is still open with the state End

protected:
    virtual void InitOpponents() { Opponents.InitMain(); }
    virtual void BeginFight();
    void InitCaptainEntitys();

private:
    void InitPlayerData();
    void InitBoss();

    std::unique_ptr<SkillSelectionManager> _skillSelection;
    std::unique_ptr<MainBattle> _mainBattle;
    std::unique_ptr<EntityManager> _entityManager;   // after the battle and the cards, which entities point into
    std::unique_ptr<ShootManager> _shootManager;
    bool _isLoaded = false;
    bool _isStartWanted = false;
};

}   // namespace game::battle
