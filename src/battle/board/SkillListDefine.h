#pragma once

// The numbers in the rows of SkillList.csv. content/tables/Cards.md explains each effect's parameters.
namespace game::battle {

// The column SkillType. Only BattleCaptain rows are cards.
enum class ESkillListType { OutSkill = 1, BattleCommon, BattleCaptain };

// The first element of SkillEffectType.
enum class ESkillEffctType {
    ChangeAttr = 1,
    ChangePrice,
    Attack,
    Defense,
    UpgradePirate,
    RoundFreeOperation,
    MoreSelect,
    ImmuneAttack,
    RandomHero,
    ExchangeHero,
    AddSliver,
    ChangeSkillField,
    ChangeBuffField
};

enum class ESkillTarget { Pirate = 1, SeaMonster, TargetPirate, Race };
enum class ESliverType { Value = 1, Hurt, Round };
enum class ERewardType { Coin = 1, ExtraDamage };

}   // namespace game::battle
