#pragma once

#include "battle/core/BattleContext.h"
#include "battle/core/BattleDefine.h"
#include "battle/core/BattleListener.h"
#include "battle/core/SystemBase.h"
#include "engine/core/collection/TypeList.h"

#include <string>
#include <vector>

namespace game::battle {

class CaptainEntity;
class HeroEntity;
class HeroOperateSystemBase;
class MapSystemBase;
class OpponentEntity;
class PlayerEntity;
class TargetFactory;

// One fight between two sides, and the container of its systems. The bottom side fights in camp Player, the top side in
// camp Opponent; each is named by the InsID of its combatant record.
//
// This is the battle as entities, skills and the board see it. TwoSidedBattle and MainBattle in flow/ fill in the rest.
// Casts are spawned on it: Spawn(battle, …).
class BaseBattle : public engine::Life {
public:
    explicit BaseBattle(BattleContext& context);
    virtual ~BaseBattle();

    // The state.
    virtual void SetBattleState(EBattleState state);   // a final state ends the battle
    bool InBattle() const { return BattleState == EBattleState::Battle; }
    bool IsFinished() const { return BattleState > EBattleState::Pause; }
    std::string GetDescription() const;   // for the log

    // The sides. Any camp but Player means the top side.
    int GetInsID(ECamp camp) const { return camp == ECamp::Player ? BottomPlayerDataInsID : TopPlayerDataInsID; }
    bool HasSide(int insID) const { return insID == BottomPlayerDataInsID || insID == TopPlayerDataInsID; }
    Opponent* GetCombatant(ECamp camp) const { return Context.GetOpponentDataByInsID(GetInsID(camp)); }
    LineUp* GetHeros(ECamp camp) const;   // null without a record
    PlayerEntity* GetPlayerEntity(ECamp camp) const { return Context.GetPlayerEntityByInsID(GetInsID(camp)); }
    PlayerEntity* BottomPlayerEntity() const { return GetPlayerEntity(ECamp::Player); }
    virtual OpponentEntity* TopPlayerEntity() const = 0;
    virtual CaptainEntity* GetCaptainEntity(ECamp camp) const = 0;   // null for a side without a captain
    CaptainEntity* GetCaptainEntity(int insID) const;
    virtual int GetCups(ECamp camp) const = 0;

    // Whether this is the battle on screen, and whether the camp is the one that the player leads in it.
    bool IsDisplayer() const { return BottomPlayerDataInsID == LocalPlayerInsID; }
    bool IsNeedisplayer(ECamp camp) const { return IsDisplayer() && camp != ECamp::Opponent; }

    // The ways up to the higher folders. A side battle's display and listener do nothing.
    EntityManager& Entities() const { return Context.Entities(); }
    SkillCards& Cards() const { return Context.Cards(); }
    BattleDisplay& Display() const;
    virtual BattleListener& Listener();
    virtual MapSystemBase* GetMapSystem() const = 0;
    virtual HeroOperateSystemBase* GetHeroOperateSystem() const = 0;
    virtual TargetFactory& GetTargetFactory() const = 0;
    Shooter* GetShooter() const { return Context.GetShooter(); }
    virtual int GetReplacePrice(int /*synthesisLv*/) const { return 0; }

    // The turn. A side battle has no waves and stays at turn 0.
    virtual int GetCurrTurnNum() const { return 0; }                        // 0 before the first wave, and 1 during it
    virtual bool IsWaveInProgress(ECamp /*camp*/) const { return false; }   // of the wave that the camp sends
    virtual bool IsSelfTurn(ECamp /*camp*/) const { return false; }         // its wave was started and has not ended
    virtual bool CheckHurt(ECamp /*camp*/) const { return false; }          // the side was reached in this turn
    virtual bool CheckOpponentBehurt() const { return false; }              // the top side has lost hit points
    virtual void Surrender(ECamp /*camp*/) {}
    // The hidden hero that the camp's monsters of this kind and quality take their attributes from, once there is one.
    virtual HeroEntity* GetHeroTemplate(ECamp /*camp*/, int /*heroId*/, int /*quality*/) const { return nullptr; }

    void UpdateKillCount(int count) { _curKillCount += count; }
    void CalKillCount();   // reports the kills to the task system and starts again at 0

    // The systems: one of each class. A second one of a class is not added, and the first is returned.
    template <class T>
    T& AddSystem();
    // Returns null if there is one of this class already.
    template <class T>
    T* TryAddSystem();
    // The system of exactly this class, else the first that is a T, else null.
    template <class T>
    T* GetSystem() const {
        return _allSystems.Get<T>();
    }

    // Each of these calls the hook of the same meaning on all systems.
    virtual void Init(const BattleInfo& battleInfo);
    engine::Task<> Loading();
    void LoadingFinished();
    virtual void EnterBattle();
    void BeginBattle();
    virtual void BeginWave(ECamp camp);
    void EndWave(ECamp camp);
    virtual void EndTurn();
    void HeroCreated(CombatEntity& hero);
    virtual void EndBattle(EBattleState state);
    virtual void Tick();
    void PhysicsTick();
    void Clear();       // drops the systems
    void OnDispose();   // also ends the battle's tasks

    BattleContext& Context;
    const std::string ID;   // counts the battles of a run from "0"
    BattleInfo BattleData;
    EBattleState BattleState = EBattleState::None;
    int TopPlayerDataInsID = 0;
    int BottomPlayerDataInsID = 0;
    int DefenseSuccessfulTimes = 0;   // turns in which neither side was hurt
    float MonsterHpCorrection = 1;    // the dynamic difficulty: a factor on the life of the opponent's waves

    // Nothing in the game calls these yet.
    EBattleState GetBattleState() const { return BattleState; }
    void HeroCombine(CombatEntity& hero);
    void HeroSell(CombatEntity& hero);
    void PauseBattle();
    void UnPauseBattle();
    virtual int GetHeroSynthesisNumb() const { return 2; }
    // Removes only a system of exactly this class.
    template <class T>
    void RemoveSystem() {
        if (const T* system = GetSystem<T>(); system && typeid(*system) == typeid(T))
            DisposeSystem(_allSystems.Remove<T>());
    }
    // All systems that are a T, in the order they were added.
    template <class T>
    std::vector<T*> GetSystems() const;

protected:
    virtual void InitSystem() = 0;   // adds the systems

private:
    void DisposeSystem(std::unique_ptr<SystemBase> system);

    engine::TypeList<SystemBase> _allSystems;
    std::vector<SystemBase*> _systemOrder;
    int _curKillCount = 0;
};

template <class T>
T& BaseBattle::AddSystem() {
    T* system = TryAddSystem<T>();
    return system ? *system : *GetSystem<T>();
}

template <class T>
T* BaseBattle::TryAddSystem() {
    T* system = _allSystems.Add<T>();
    if (!system) return nullptr;
    _systemOrder.push_back(system);
    system->OnAdded(*this);
    return system;
}

template <class T>
std::vector<T*> BaseBattle::GetSystems() const {
    std::vector<T*> found;
    for (SystemBase* system : _systemOrder)
        if (T* match = dynamic_cast<T*>(system)) found.push_back(match);
    return found;
}

}   // namespace game::battle
