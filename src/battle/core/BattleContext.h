#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "battle/core/OpponentManager.h"
#include "engine/core/event/Dispatcher.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/math/Random.h"

#include <memory>
#include <vector>

namespace game::battle {

class BaseBattle;
class BattleDisplay;
class EntityManager;
class PlayerEntity;
class Shooter;
class SkillCards;
class SkillHolder;

// A turn in which both waves become a boss.
struct BossEntry {
    int Turn = 0;
    int MonsterID = 0;
    int HpRatePer10000 = 0;   // of the wave's hit points
};

// What all battles of the scene share: the combatants, the entities, the cards, the HUD. It is the part of
// BattleManager (flow/) that the lower folders may use, and how they find the current battle:
//
//     if (BaseBattle* battle = CurrentBattle()) battle->Display().SetCoin(silver);
//     BattleContext::Current()->Entities().GetMonstersByCamp(camp);
class BattleContext : public engine::Life {
public:
    static BattleContext* Current() { return _current; }   // null outside the battle scene

    explicit BattleContext(CombatType type);
    virtual ~BattleContext();

    // The player's battle; null until it has been created.
    BaseBattle* Battle() const { return _battle; }
    // The battle that a side fights in, or null.
    virtual BaseBattle* GetBattle(int insID) const;
    EBattleState GetBattleState() const;
    bool IsFinished() const;   // also true without a battle

    EntityManager& Entities() const { return *_entities; }
    SkillCards& Cards() const { return *_cards; }
    Shooter* GetShooter() const { return _shooter; }   // may be null

    // The HUD while it is open, otherwise a display that shows nothing.
    BattleDisplay& Display() const;
    void SetDisplay(BattleDisplay& display, engine::Referable& window);

    // The combatant records by owner id; null for an unknown id.
    Opponent* GetOpponentDataByInsID(int insID) { return Opponents.GetOpponent(insID); }
    Opponent* GetOpponentData();   // the top side of the player's battle
    LineUp GetHeroData(int playerInsID, int heroCamp);
    std::shared_ptr<HeroData> GetHeroDataByCid(int playerInsID, int cid);
    int GetPlayerHp(int playerInsID);
    virtual PlayerEntity* GetPlayerEntityByInsID(int insID) const = 0;

    // Makes a SkillComponent for an entity.
    virtual std::unique_ptr<SkillHolder> MakeSkillHolder() const = 0;
    // Takes all shots off the board.
    virtual void ClearBullets() = 0;
    // The map's entry animation has ended. A call that comes while the scene is loading is held back until it has.
    virtual void StartGame() = 0;
    // Shows both captains' skill buttons as they are now.
    virtual void RefreshCaptainSkill() = 0;
    // Shows both captains' levels. `insID` names the side that has just gained one.
    virtual void ChessShowChange(bool isRoundEnd, int insID) = 0;

    // Pause sets the engine's time scale to 0, the other two set it to 1.
    void RefreshTimeSpeed(TimeSpeedState state);
    TimeSpeedState GetCurTimeSpeedState() const { return _timeSpeed; }
    // Pauses for so many milliseconds of real time. A pause that somebody else has begun, before or meanwhile, goes on.
    engine::Task<> PauseFor(int ms);

    const CombatType Type;
    Opponent PlayerData;
    OpponentManager Opponents{PlayerData};
    engine::Rng CommRandom;        // for the rules; effects and sounds must not draw from it
    engine::Dispatcher Messages;   // emptied when the battle is left
    std::vector<BossEntry> BossID;
    engine::OrderedMap<int, std::vector<int>> PlayerCaptainSkill;   // by owner id: the turns of its casts, from 1

    // Nothing in the game calls this yet.
    int GetCurrWaveNum() const;

protected:
    // The derived class owns these.
    BaseBattle* _battle = nullptr;
    EntityManager* _entities = nullptr;
    SkillCards* _cards = nullptr;
    Shooter* _shooter = nullptr;

private:
    static inline BattleContext* _current = nullptr;

    BattleDisplay* _display = nullptr;
    engine::Ref<engine::Referable> _displayWindow;
    TimeSpeedState _timeSpeed = TimeSpeedState::Default;
    int _timeSpeedChanges = 0;
};

// The battle on screen; null outside the battle scene.
inline BaseBattle* CurrentBattle() { return BattleContext::Current() ? BattleContext::Current()->Battle() : nullptr; }

}   // namespace game::battle
