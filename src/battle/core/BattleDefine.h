#pragma once

#include "engine/core/value/Enum.h"

// The enumerations and small records that all battle code shares. The numbers are stored in tables and sent in events.
namespace game::battle {

// Player is the bottom side, Opponent the top side. A monster has the camp of the side that sent it.
ENUM(ECamp, None, Player, Opponent)

constexpr ECamp OtherCamp(ECamp camp) { return camp == ECamp::Player ? ECamp::Opponent : ECamp::Player; }

// Both side entities have the type Player.
ENUM(EntityType, Monster = 1, Elite, Boss, Summon, MapEntity, Weapon, HERO, Pet, ProteinBox, Player, BattleField, WALL,
     OpponentEntity, Captain)

// SystemKilled: the battle itself removed the monster.
ENUM(DeathType, ALIVE, NormalKilled, Suicide, SystemKilled)

// Main is the ladder battle.
ENUM(CombatType, None, Main, AutoChess)

// The states after Pause are final.
ENUM(EBattleState, None, Init, Battle, Pause, End, Win, Lose, Tie)

// The outcome of one turn.
enum class EBattleResultType { PlayerWin, OpponentWin, BothWin, BothLose };

// The same as the turn banner shows it: whose defence failed.
enum class ERoundDefensive { PlayerFail, OpponentFail, AllFail, AllSuccess };

// The turn events that cards listen to.
enum class EBattleEvent { Attack = 3, Defense };

// Managers with a higher priority run first.
enum class XManagerPriority {
    XGameManager,
    AssetCacheManager,
    BattleManager,
    DailyChallengeManager,
    EffectManager,
    DamageTextManager,
    HeroStatisticsManager,
    InputManager
};

enum class CancelTokenType { Entity, FX, Battlefield, Animation, ShootBall, EnemyBorn, Skill, LaserSkill };

enum class TimeSpeedState { Default, Pause, Combat };

// How many kinds of sea monster a wave has.
enum class ESpawnType { One = 1, Two, Three, Four };

enum class WaveBossState { Normal, BossShow, BossBattle };

// What a side pays silver for.
ENUM(EBattleOperation, SummonHero, ReplaceHero, UpgradeCaptain)

ENUM(EMoveType, TracePosition = 1, RandomMove, Stand, PlayerCircle, Escape, MoveToBlackHoleState, Adsorb, Charge)

// The kinds of effect node.
enum class EffectType { NONE, POINTONCE, MULPOINTONCE, FOLLOWOBJ, OTHER, THUNDER, LINE, MOVETOWARDS };

// Rows of the effect table that code asks for by name.
namespace EffectCid {
inline constexpr int ADD_HP = 1, HIT_BLOOD = 7, CRIT_HIT_BLOOD = 8, MONSTER_DEATH = 9, Goods = 11, BossBorn = 25,
                     Born = 35, PlayerBorn = 54, HeCheng = 76, TiSheng = 77;
}

// How a skill came to its owner.
enum class ESkillSourceType { Equip = 1, Initiative, SpecialSkill };

enum class ESkillCrit { Common = 1, Crit, NoCrit };

enum class SkillActionType { Initiative = 1, Passivity };

enum class EAutoRelease { Manual, Auto };

enum class ETableType { Skill = 1, Buff };

// What a hit turned out to be; it selects the floating text.
enum class EHurtType {
    None,
    Damage,
    Hemophagia,
    Dodge,
    Seckill,
    DeathBlow,
    Crit,
    Unbeatable,
    ShieldNumb,
    ShieldHP,
    FightBack,
    AtkSpeed,
    CritRate
};

// The values of HeroCfg::CampType, and the filter that accepts them all.
namespace HeroCamp {
inline constexpr int All = 0, Pirate = 1, SeaMonster = 2, Captain = 3;
}

// One change of an attribute: its AttrType, the AttrParamFlag that says how to read the value, and the value.
struct KFValue {
    int key = 0;
    int flag = 0;
    float value = 0;
};

struct BattleInfo {
    CombatType BattleType = CombatType::None;
    int BattleId = 0;   // the level; 999 for the player's auto-chess battle, 1 for a side battle
};

struct BattleResultInfo {
    EBattleResultType BattleResult = EBattleResultType::PlayerWin;
};

}   // namespace game::battle
