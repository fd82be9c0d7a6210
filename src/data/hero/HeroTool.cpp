/*
 * Answers questions about heroes by joining the hero tables with the player's roster, items and
 * rank. Prices start from GetHeroCost: GetUpgradeCost picks one level, CheckHeroCanUpgrade
 * compares it with the items held, and GetHeroChipProgress uses both. The lookups from cards,
 * chips, fights and monsters to hero rows scan a table for the first match.
 */
#include "data/hero/HeroTool.h"

#include "data/hero/HeroSystemData.h"
#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/AllHerolevelCfg.h"
#include "tables/ArenaRankCfg.h"
#include "tables/EquipLvCfg.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/HeroRacialBondCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillLevelCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"

#include <algorithm>
#include <climits>
#include <numeric>

namespace game::HeroTool {
namespace {

// The result points at the table's own row, so AllRows has to yield references to lasting rows and
// not copies.
template <class Row, class Test>
const Row* FirstRow(Test test) {
    for (const Row& row : AllRows<Row>())
        if (test(row)) return &row;
    return nullptr;
}

int Held(int itemId) { return GetData<ItemsData>().GetNumById(itemId); }

// ChipToHero holds the chip's item id and the count that summons the hero. 0 stands for a hero
// without chips.
int ChipOf(const HeroCfg& hero) { return hero.ChipToHero.empty() ? 0 : hero.ChipToHero[0]; }

}   // namespace

engine::OrderedMap<int, Cost> GetHeroCost(const HeroCfg& hero) {
    engine::OrderedMap<int, Cost> costs;
    // Cost rows belong to an UpID, so heroes with the same UpID share their prices.
    for (const EquipLvCfg& row : AllRows<EquipLvCfg>())
        if (row.UpID == hero.UpID) costs.Set(row.Level, row.UpUse);
    return costs;
}

std::vector<ItemsStruct> GetUpgradeCost(const HeroData& hero, int level) {
    std::vector<ItemsStruct> cost;
    // The cap is the hero's own HeroLv, whatever further rows his UpID has.
    if (!hero.Config() || level >= hero.Config()->HeroLv) return cost;
    for (const auto& row : GetHeroCost(*hero.Config()).Get(level)) cost.push_back({.Id = row[0], .Num = row[1]});
    return cost;
}

bool CheckHeroCanUpgrade(const HeroData& hero) {
    const std::vector<ItemsStruct> cost = GetUpgradeCost(hero, hero.Lv);
    // Empty is ruled out first because all_of holds for an empty list, and a hero at the cap would
    // pass. A cost of 10 chips and 500 gold passes with 10 chips and no gold.
    return !cost.empty() && std::ranges::all_of(cost, [](const ItemsStruct& item) {
        return item.Id == GameConfig::ItemId::Gold || Held(item.Id) >= item.Num;
    });
}

bool CheckHeroBtnState() {
    return std::ranges::any_of(GetData<HeroSystemData>().ShownHeros(),
                               [](const auto& hero) { return CheckHeroCanUpgrade(*hero); });
}

int GetCumulativeHeroLevel(int num) {
    std::vector<int> levels;
    for (const auto& hero : GetData<HeroSystemData>().ShownHeros()) levels.push_back(hero->Lv);
    std::ranges::sort(levels, std::greater());
    // Clamping lets a negative num add up nothing and a large one all heroes. Levels 9, 7 and 4
    // with num 2 give 16.
    return std::accumulate(levels.begin(), levels.begin() + std::clamp(num, 0, int(levels.size())), 0);
}

std::vector<AttributeAmount> GetAttributeAfterCalLv(const HeroCfg& hero, int level) {
    std::vector<AttributeAmount> amounts;
    // A row holds the attribute id, the value at level 1 and the growth per level: {3, 100, 20} at
    // level 5 gives 100 + 4 * 20 = 180.
    for (const CfgArray<int>& row : hero.Attribute) {
        // An opponent's level comes from his own game and may be any number.
        const int64_t value = row[1] + (int64_t(level) - 1) * row[2];
        amounts.push_back({row[0], int(std::clamp<int64_t>(value, INT_MIN, INT_MAX))});
    }
    return amounts;
}

HpAndAtk GetHpAndAtk(const HeroCfg& hero, int level) {
    constexpr int maxHp = 3, basicAtk = 17;
    HpAndAtk worth;
    // An attribute that the hero lacks stays 0; if an id occurs twice, the last one counts.
    for (const auto& [id, value] : GetAttributeAfterCalLv(hero, level)) {
        if (id == maxHp) worth.Hp = value;
        if (id == basicAtk) worth.Atk = value;
    }
    return worth;
}

ChipProgress GetHeroChipProgress(int cid) {
    const HeroCfg* row = AllRows<HeroCfg>().Find(cid);
    // Without a row or chips the result is the default: 0 owned, 0 needed, Lock.
    if (!row || row->ChipToHero.empty()) return {};
    const int owned = Held(ChipOf(*row));
    if (const HeroData* hero = GetData<HeroSystemData>().FindByCid(cid)) {
        const std::vector<ItemsStruct> cost = GetUpgradeCost(*hero, hero->Lv);
        // A level may cost several items, of which only his own chips are shown as needed.
        const auto chips = std::ranges::find(cost, ChipOf(*row), &ItemsStruct::Id);
        const int needed = chips == cost.end() ? 0 : chips->Num;
        // The type depends on the whole cost: with 30 of 20 chips but too few of another item, it
        // is still Lack.
        return {owned, needed, CheckHeroCanUpgrade(*hero) ? EHeroChipType::Upgrade : EHeroChipType::Lack};
    }
    const int needed = row->ChipToHero[1];
    return {owned, needed, owned >= needed ? EHeroChipType::Exchange : EHeroChipType::Lock};
}

int GetRemainingChips(const HeroCfg& hero) {
    const HeroData* owned = GetData<HeroSystemData>().FindByCid(hero.ID);
    // The summoning price counts only while he isn't owned. Chips already held are not subtracted.
    int sum = owned || hero.ChipToHero.empty() ? 0 : hero.ChipToHero[1];
    // A row's level is the one the step starts from. For an owned hero at level 4 with HeroLv 6,
    // rows 4 and 5 count; one not owned starts from row 1.
    for (const auto& [level, cost] : GetHeroCost(hero))
        for (const CfgArray<int>& item : cost)
            if (item[0] == ChipOf(hero) && level < hero.HeroLv && level >= (owned ? owned->Lv : 1)) sum += item[1];
    return sum;
}

bool CheckIsNewCard(int itemId) {
    const ItemsCfg* item = AllRows<ItemsCfg>().Find(itemId);
    const HeroCfg* hero = FindHeroCfgByCardId(itemId);
    return item && item->Type == GameConfig::ResourceType::HeroCard && hero &&
           !GetData<HeroSystemData>().FindByCid(hero->ID);
}

AvailableHeros GetAvailableHeroIds() {
    AvailableHeros available;
    const auto add = [&available](int cid) {
        const HeroCfg* hero = AllRows<HeroCfg>().Find(cid);
        // Ids without a row are skipped, whether they come from the roster or from a rank.
        if (!hero) return;
        available.HeroIds.Add(cid);
        available.ChipIds.Add(ChipOf(*hero));
    };
    // Owned heroes go in first to lead the order; one that a rank also unlocks is not listed
    // twice.
    for (const auto& hero : GetData<HeroSystemData>().ShownHeros()) add(hero->Cid);
    const ArenaRankCfg* reached = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    // Includes the reached rank itself. Only the first list in UnlockHero is used.
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>())
        if (rank.ID <= reached->ID && !rank.UnlockHero.empty()) std::ranges::for_each(rank.UnlockHero[0], add);
    return available;
}

const HeroRacialBondCfg* GetBondsCfg(const HeroList& heros, int campType) {
    engine::OrderedMap<int, int> raceSizes;
    int largest = 0;
    for (const auto& hero : heros)
        if (const HeroCfg* row = hero->Config(); row && row->CampType == campType)
            largest = std::max(largest, ++raceSizes[row->HeroRace]);
    // Without this, a bond with a SameRaceNum of 0 would be found for a camp that has no heroes
    // here.
    if (largest == 0) return nullptr;

    const HeroRacialBondCfg* best = nullptr;
    for (const HeroRacialBondCfg& bond : AllRows<HeroRacialBondCfg>()) {
        if (bond.CampType != campType || bond.SameRaceNum > largest) continue;
        // The highest bond within reach wins, and the first row among equals. With 4 of one race
        // and bonds for 2, 3 and 5, it is the one for 3.
        if (!best || bond.SameRaceNum > best->SameRaceNum) best = &bond;
    }
    return best;
}

CollectionBonus CalGlobalAttrSum(int campType, const HeroList& heros) {
    CollectionBonus bonus;
    for (const auto& hero : heros) {
        if (hero->CampType() != campType) continue;
        const auto* row = FirstRow<AllHerolevelCfg>(
            [&](const AllHerolevelCfg& each) { return each.CampType == campType && each.Quality == hero->Quality(); });
        // Only the value is added up, while id and flag come from the last hero that fits, so the
        // rows of a camp must agree on these. Levels 10 and 5 at 2 and 3 per level give 35.
        if (row) bonus = {row->Attribute[0], row->Attribute[1], bonus.Value + hero->Lv * row->Attribute[2]};
    }
    return bonus;
}

engine::OrderedMap<int, std::vector<const SkillLevelCfg*>> GetCaptainSkillGroup(const HeroCfg& captain) {
    engine::OrderedMap<int, std::vector<const SkillLevelCfg*>> groups;
    // Within a group the rows keep the order of the table; they are not sorted by level.
    for (const SkillLevelCfg& row : AllRows<SkillLevelCfg>())
        if (std::ranges::any_of(captain.SkilledText, [&](const CfgArray<int>& skill) { return skill[1] == row.Group; }))
            groups[row.Group].push_back(&row);
    return groups;
}

const HeroCfg* FindHeroCfgByCardId(int cardId) {
    return FirstRow<HeroCfg>([cardId](const HeroCfg& hero) { return hero.ItemHeroID == cardId; });
}

const HeroCfg* FindHeroCfgByChipId(int chipId) {
    // ChipOf gives 0 for heroes without chips, so searching for 0 would otherwise find the first
    // of them.
    return FirstRow<HeroCfg>([chipId](const HeroCfg& hero) { return chipId != 0 && ChipOf(hero) == chipId; });
}

const HeroCfg* GetHeroCfgByHeroFightID(int heroFightId) {
    return FirstRow<HeroCfg>([heroFightId](const HeroCfg& hero) { return hero.HeroFightStarID == heroFightId; });
}

const HeroFightCfg* GetHeroFightCfgByMonsterCfg(const XMonsterCfg& monster) {
    return FirstRow<HeroFightCfg>([&monster](const HeroFightCfg& fight) {
        return std::ranges::find(fight.SummonMonsterId, monster.ID) != fight.SummonMonsterId.end();
    });
}

const HeroCfg* GetHeroCfgByMonsterCfg(const XMonsterCfg& monster) {
    // Goes from the monster to the fight row that lists it, then to the hero whose HeroFightStarID
    // names that row.
    const HeroFightCfg* fight = GetHeroFightCfgByMonsterCfg(monster);
    return fight ? GetHeroCfgByHeroFightID(fight->ID) : nullptr;
}

std::vector<ItemsStruct> GetHeroUpgradeResource(std::string_view uid) {
    const auto hero = GetData<HeroSystemData>().AllHeros->Get(uid);
    if (!hero || !hero->Config()) return {};
    engine::OrderedMap<int, int> sums;
    for (const EquipLvCfg& row : AllRows<EquipLvCfg>()) {
        // The row of the current level is the step not yet taken, so a hero at level 4 counts rows
        // up to level 3.
        if (row.UpID != hero->Config()->UpID || row.Level >= hero->Lv) continue;
        // Summing by item id merges the levels, so each item appears once in the result.
        for (const CfgArray<int>& item : row.UpUse) sums[item[0]] += item[1];
    }
    std::vector<ItemsStruct> spent;
    for (const auto& [id, count] : sums) spent.push_back({AllRows<ItemsCfg>().Find(id), id, count});
    return spent;
}

std::vector<const SkillCfg*> GetHeroSkillCfg(int skillListId) {
    std::vector<const SkillCfg*> skills;
    // The skills keep the order of SkillEffect; an unknown list gives an empty result.
    if (const SkillListCfg* list = AllRows<SkillListCfg>().Find(skillListId))
        for (const int id : list->SkillEffect)
            if (const SkillCfg* skill = AllRows<SkillCfg>().Find(id)) skills.push_back(skill);
    return skills;
}

std::vector<int> GetMonsterIDsByHeroID(int heroId) {
    const HeroCfg* hero = AllRows<HeroCfg>().Find(heroId);
    // The way of GetHeroCfgByMonsterCfg in reverse. A missing hero or fight row ends in an empty
    // list.
    const HeroFightCfg* fight = hero ? AllRows<HeroFightCfg>().Find(hero->HeroFightStarID) : nullptr;
    if (!fight) return {};
    return {fight->SummonMonsterId.begin(), fight->SummonMonsterId.end()};
}

}   // namespace game::HeroTool
