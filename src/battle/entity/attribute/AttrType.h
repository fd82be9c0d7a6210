#pragma once

#include <optional>

namespace game::battle {

// The ids of Attribute.csv. Rates, chances and bonuses are in 1/10,000; life, shields and attack are plain amounts.
// States such as Frozen are counters: the entity is in the state while its counter is above 0.
enum class AttrType : int {
    DmgInc = 1,
    HP = 2,
    MaxHP = 3,
    AtkSpeed = 4,
    InherSkills = 5,
    Shield = 6,   // damage reduction; the shield itself is ShieldHP
    Speed = 7,    // 10000 is one unit a second
    Dodge = 8,
    CritRate = 9,
    CritDmg = 10,
    DisDmg = 11,
    MeetDmg = 12,
    EleDmg = 13,
    MechDmg = 14,
    GRadius = 15,
    Accrual = 16,
    BasicAtk = 17,
    CanAtk = 18,   // below 1 the entity cannot attack
    DisEquipRate = 19,
    MeetEquipRate = 20,
    EleEquipRate = 21,
    MechEquipRate = 22,
    PassiveEquipDmg = 23,
    SupplyBoxRate = 24,
    MagicCrystalOneHitKillRate = 25,
    CureDropRate = 26,
    UpLevelHeal = 27,
    OneHitKillRate = 28,
    BloodSuckRate = 29,
    BloodSuckHealRate = 30,
    RecoverValue = 31,   // share of MaxHP regained each second
    LuckyValue = 32,
    ExpGain = 33,
    BossDamage = 34,
    Burning = 35,
    Bleeding = 36,
    Frozen = 37,
    SlowDown = 38,
    Repel = 39,
    RepelResist = 40,
    WeaponDmgInc = 41,
    HealAdd = 42,
    Petrochemical = 43,
    Snake = 44,   // switches the collider off
    ShieldHP = 45,
    ShieldNumb = 46,   // hits that are blocked whole
    CobwebBinding = 47,
    SkillRangeAdd = 48,
    FrozenResist = 49,
    SkillDmgInc = 50,
    FightBack = 51,
    HPSlowDownRate = 52,   // slows by this much for each 5% of life lost
    ShieldIncRate = 53,
    SeckillResist = 54,
    HPSlowDownRateCount = 55,   // at most so many times
    Dizziness = 56,
    DizzinessResist = 57,
    SlowDownResist = 58,
    Revenue = 59,
    Ridicule = 60,
    KillFishCoin = 61,
    Silence = 62,
    Frostbite = 63,
    AdsorbResistances = 99,
    Unbeatable = 100,
    MapPick = 101,
    MaxWeaponNum = 102,
    DropSilverCoinRate = 103,
    PlayerSize = 104,
    FightShopDiscount = 105,
    DoubleProtein = 106,
    PillCureAdd = 107,
    FreeShop = 108,
    UpRewardQuality = 109,
    CanNotAttack = 110,
    DeathDropDoubleProtein = 111,
    ProteinBoxProbability = 112,
    SummonAtkSpeedPerAtkSpeed = 113,
    BulletCatapultCount = 114,
    CatapultDmgInc = 115,
    PenetrasionDmgInc = 116,
    BuffDurationAdd = 117,
    BuffHurtAdd = 118,
    InjuredHurtRate = 119,
    AttrRetainRate = 120,
    FreeShopWave = 121,
    SellExtraProtein = 122,
    FixedInterest = 123,
    BulletPenetrasionCount = 124,
    CellRate = 125,
    FreeSelectSkill = 126,
    BagItemCount = 127,
    SelectSkillCount = 128,
    SelectSkillAll = 129,
    MaxSheildHP = 130,
    ShapeShift = 131,
    ExtraGrid = 132,
    Quality4Rate = 133,
    EnemyDeadGetCoin = 134,
    NormalMonsterDamage = 135,
    DmgByPlayerLV = 136,
    Quality2Add = 137,
    Quality3Add = 138,
    Conceal = 139,
    EnemyBurningHurtAdd = 140,
    Poisoning = 141,
    EnemyPoisoningHurtAdd = 142,
    EnergyEnable = 143,
    Energy = 144,
    MaxEnergy = 145,
    ExtraStartCoin = 146,
    Lock = 147,
    Charm = 148,
    AttributeIncRate = 200,   // 200 + n is the increase rate of attribute n
    AttributeIncRateEnd = 300,
    RandomAttr = 999,   // in a buff's row: draw the attribute at random
};

// Tables describe a change as a row of three numbers: attribute, flag and value.
struct AttrParamIndex {
    static constexpr int Key = 0, Flag = 1, Value = 2;
};

enum class AttrParamFlag : int {
    Percent = 0,      // in 1/10,000 of the base value
    Value = 1,        // a plain amount
    HelpValue = 2,    // taken from a help row
    CurPercent = 3,   // in 1/10,000 of the current value
};

// A write: the value becomes (value + Add) * (1 + Multiply), or Override if that is given.
struct AttributeModifier {
    float Add = 0;
    float Multiply = 0;
    std::optional<float> Override = std::nullopt;
};

}   // namespace game::battle
