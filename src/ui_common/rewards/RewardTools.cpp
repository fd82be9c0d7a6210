#include "ui_common/rewards/RewardTools.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Log.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PathDF.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/TableManager.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/rewards/RewardHooks.h"

#include <algorithm>
#include <tuple>

namespace game::RewardTools {

using engine::Log;
using engine::LogLevel;

namespace {

template <class Row>
const Row* FindRow(int id) {
    return TableManager::Ins().GetTableData<Row>(id);
}

std::string Translated(std::string_view key) { return LanguageManager::Ins().GetString(key); }

void FillItem(RewardShow& show) {
    const ItemsCfg* item = FindRow<ItemsCfg>(show.Id);
    if (!item) return;
    show.Name = Translated(item->NameKey);
    show.Icon = PathDF::Common + item->Icon;
    show.Rarity = item->Rarity;
    show.Quality = item->Quality;
    show.SortId = item->Sort;
}

void FillHero(RewardShow& show) {
    const HeroCfg* hero = FindRow<HeroCfg>(show.Id);
    if (!hero) return;
    show.Name = Translated(hero->HeroName);
    show.Rarity = hero->Rarity;
    show.Quality = hero->Quality;
    show.SortId = hero->Sort;
    if (const auto* fight = FindRow<HeroFightCfg>(hero->HeroFightStarID))
        show.Icon = PathDF::XCommon + fight->HeroStarIcon[0];
}

// While all slots are taken, a notice is shown instead of a chest that needs one.
void FillTreasureChest(RewardShow& show) {
    const RankBoxCfg* chest = FindRow<RankBoxCfg>(show.Id);
    const bool needsSlot = !chest || chest->IsOpen != 1;
    if (needsSlot && RewardHooks::Ins().IsTreasureChestFull()) {
        show.Name = Translated("R7RankBoxTip6");
        show.Icon = PathDF::Common + "RankBox0";
        show.Quality = 1;
    } else if (chest) {
        show.Name = Translated(chest->BoxName[1]);
        show.Icon = PathDF::Common + chest->Icon;
        show.Quality = chest->Quality;
    }
}

bool IsRandomBox(int id) {
    if (GetRewardTypeById(id) != RewardType::Item) return false;
    const ItemsCfg* item = FindRow<ItemsCfg>(id);
    return item && item->Type == GameConfig::ResourceType::RandomDrop;
}

void Grant(RewardType type, int id, int num, std::string_view reason) {
    const RewardHooks& hooks = RewardHooks::Ins();
    switch (type) {
        case RewardType::Item:
            SimDataManager::Ins().ChangeResItemNum(id, num, reason);
            break;
        case RewardType::Hero:
            for (int i = 0; i < num; ++i) hooks.CreateHero(id);
            break;
        case RewardType::TreasureChest:
            for (int i = 0; i < num; ++i) hooks.CreateTreasureChest(id);
            break;
        case RewardType::UnDefined:
            break;
    }
}

}   // namespace

RewardType GetRewardTypeById(int id) {
    namespace Area = GameConfig::IdArea;
    if (id >= Area::ItemsMin && id <= Area::ItemsMax) return RewardType::Item;
    if (id >= Area::HeroMin && id <= Area::HeroMax) return RewardType::Hero;
    if (id >= Area::TreasureChestMin && id <= Area::TreasureChestMax) return RewardType::TreasureChest;
    Log(LogLevel::Error, "id:", id, "未划分物品类型");
    return RewardType::UnDefined;
}

RewardShow GetRewardShowById(int id, int num) {
    RewardShow show;
    show.Type = GetRewardTypeById(id);
    show.Id = id;
    show.Number = num;
    switch (show.Type) {
        case RewardType::Item:
            FillItem(show);
            break;
        case RewardType::Hero:
            FillHero(show);
            break;
        case RewardType::TreasureChest:
            FillTreasureChest(show);
            break;
        case RewardType::UnDefined:
            show.Name = Translated("");
            break;
    }
    return show;
}

std::vector<RewardShow> GetRewardsByBagIDNew(int bagID, std::string_view reason, int num, bool isAddReward,
                                             std::vector<int>* pickedRows) {
    RewardMap sum;
    for (int i = 0; i < num; ++i) {
        const int picked = DropBag::Of(bagID).Roll(sum);
        if (pickedRows && picked >= 0) pickedRows->push_back(picked);
    }
    std::vector<RewardShow> shows;
    for (const auto& [id, count] : sum) shows.push_back(GetRewardShowById(id, count));
    if (isAddReward) ReceiveCommonItemDict(shows, reason);
    return shows;
}

std::vector<RewardShow> GetAllPossibleReward(int bagID) {
    std::vector<RewardShow> shows;
    DropBag::Of(bagID).ForEachPossible([&](int id, int count) { shows.push_back(GetRewardShowById(id, count)); });
    return shows;
}

void CalRandomItems(RewardMap& rewards) {
    RewardMap found;
    for (const int id : rewards.Keys()) {
        if (!IsRandomBox(id)) continue;
        const DropBag& bag = DropBag::Of(FindRow<ItemsCfg>(id)->TypePar[0]);
        for (int i = 0; i < *rewards.Find(id); ++i) bag.Roll(found);
        rewards.Remove(id);
    }
    MergeIntDic(rewards, found);
}

std::vector<RewardShow> CommonItemDict2RewardShowList(RewardMap rewards, bool isCheckRandomItems) {
    if (isCheckRandomItems) CalRandomItems(rewards);
    std::vector<RewardShow> shows;
    for (const auto& [id, count] : rewards) {
        RewardShow show = GetRewardShowById(id, count);
        if (show.Type != RewardType::UnDefined) shows.push_back(std::move(show));
    }
    return shows;
}

RewardMap RewardShowList2CommonItemDict(const std::vector<RewardShow>& rewards) {
    RewardMap map;
    for (const RewardShow& show : rewards) AddIntDic(map, show.Id, show.Number);
    return map;
}

void RewardShowSortBySortId(std::vector<RewardShow>& shows) {
    std::ranges::stable_sort(shows, {}, [](const RewardShow& show) { return std::tuple(show.SortId, show.Id); });
}

void ReceiveCommonItem(int id, std::string_view reason, int num) { Grant(GetRewardTypeById(id), id, num, reason); }

void ReceiveCommonItemDict(const RewardMap& rewards, std::string_view reason) {
    for (const auto& [id, count] : rewards) ReceiveCommonItem(id, reason, count);
}

void ReceiveCommonItemDict(const std::vector<RewardShow>& rewards, std::string_view reason) {
    for (const RewardShow& show : rewards) {
        if (show.Type == RewardType::Hero)
            Log(LogLevel::Error, "请配置英雄整卡");
        else
            Grant(show.Type, show.Id, show.Number, reason);
    }
}

RewardMap GetCommonItemDictByDropsNew(const RewardMap& drops) {
    RewardMap rewards;
    for (const auto& [bagId, times] : drops)
        for (int i = 0; i < times; ++i) DropBag::Of(bagId).Roll(rewards);
    return rewards;
}

std::vector<RewardShow> RewardShowsMerge(std::vector<RewardShow> shows, const RewardShow& rewardShow) {
    bool isMerged = false;
    for (RewardShow& show : shows) {
        if (show.Id != rewardShow.Id) continue;
        show.Number += rewardShow.Number;
        isMerged = true;
    }
    if (!isMerged) shows.push_back(rewardShow);
    return shows;
}

}   // namespace game::RewardTools
