#pragma once

#include "data/hero/HeroData.h"
#include "framework/define/ItemsStruct.h"
#include "framework/table/CfgArray.h"

#include <string_view>
#include <vector>

namespace game {

struct HeroFightCfg;
struct HeroRacialBondCfg;
struct SkillCfg;
struct XMonsterCfg;

// Lock and Exchange: the hero is not owned, and the chips don't or do suffice to summon him. Lack and Upgrade: the same
// for the next level of an owned hero.
enum class EHeroChipType { Lock, Exchange, Lack, Upgrade };

// The rules of heroes outside of battles: levels, chips, bonds, and how the hero tables refer to each other. Nothing
// here changes anything. Hero cards are drawn by ui_common/hero/HeroLabel.h.
namespace HeroTool {

// Groups of [item id, count].
using Cost = CfgArray<CfgArray<int>>;

// By level, the cost of going from that level to the next.
engine::OrderedMap<int, Cost> GetHeroCost(const HeroCfg& hero);
// The same for one level of an owned hero. Empty at the highest level.
std::vector<ItemsStruct> GetUpgradeCost(const HeroData& hero, int level);
// Whether he is below the highest level and the player has everything but the gold. Arrows, buttons and red dots all
// ask this.
bool CheckHeroCanUpgrade(const HeroData& hero);
bool CheckHeroBtnState();   // whether this holds for any hero
// The sum of the levels of the `num` highest heroes.
int GetCumulativeHeroLevel(int num);

struct AttributeAmount {
    int Id = 0, Value = 0;
};
std::vector<AttributeAmount> GetAttributeAfterCalLv(const HeroCfg& hero, int level);

struct HpAndAtk {
    int Hp = 0, Atk = 0;
};
HpAndAtk GetHpAndAtk(const HeroCfg& hero, int level);

struct ChipProgress {
    int Owned = 0;
    int Needed = 0;   // to summon him, or for his next level; 0 at the highest one
    EHeroChipType Type = EHeroChipType::Lock;
};
ChipProgress GetHeroChipProgress(int cid);
// How many of his chips it takes from now on to summon him and to raise him to the highest level.
int GetRemainingChips(const HeroCfg& hero);
// Whether the item is the card of a hero that the player doesn't own.
bool CheckIsNewCard(int itemId);

// The heroes that the player owns, followed by those that his rank has unlocked.
struct AvailableHeros {
    engine::OrderedSet<int> HeroIds, ChipIds;
};
AvailableHeros GetAvailableHeroIds();

// The bond that the largest race among the heroes of this camp reaches, or null.
const HeroRacialBondCfg* GetBondsCfg(const HeroList& heros, int campType);

// The bonus that the levels of all given heroes of a camp add to each hero of that camp. Flag is an AttrParamFlag.
struct CollectionBonus {
    int AttributeId = 0, Flag = 0, Value = 0;
};
CollectionBonus CalGlobalAttrSum(int campType, const HeroList& heros);

// By skill group, the rows of its levels.
engine::OrderedMap<int, std::vector<const SkillLevelCfg*>> GetCaptainSkillGroup(const HeroCfg& captain);

// These return the first row that fits, or null.
const HeroCfg* FindHeroCfgByCardId(int cardId);
const HeroCfg* FindHeroCfgByChipId(int chipId);
const HeroCfg* GetHeroCfgByHeroFightID(int heroFightId);
const HeroFightCfg* GetHeroFightCfgByMonsterCfg(const XMonsterCfg& monster);
const HeroCfg* GetHeroCfgByMonsterCfg(const XMonsterCfg& monster);

// Nothing in the game calls these yet.

// Returns the total cost of the hero's levels.
std::vector<ItemsStruct> GetHeroUpgradeResource(std::string_view uid);

// The skills of a SkillList row. Ids without a row are skipped.
std::vector<const SkillCfg*> GetHeroSkillCfg(int skillListId);
// The XMonster rows of a sea monster, one for each star.
std::vector<int> GetMonsterIDsByHeroID(int heroId);

}   // namespace HeroTool

}   // namespace game
