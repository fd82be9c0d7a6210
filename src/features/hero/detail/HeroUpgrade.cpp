/*
 * Pays for hero levels and raises them. Both ways of training get their prices from
 * GetUpgradeCost, spend through SimDataManager and only then call RaiseTo, which changes the hero,
 * saves and updates the match data. The event manager tells other parts of the game about the new
 * level. An empty cost list means that the hero is at his highest level.
 */
#include "features/hero/detail/HeroUpgrade.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/sound/SoundManager.h"
#include "net/MatchDataManager.h"
#include "net/sdk/TASDK.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"

#include <algorithm>

namespace game::HeroUpgrade {
namespace {

using HeroTool::GetUpgradeCost;
using TAEvents::NewResChangeReason::HeroUpgradeConsume;

// Keeps one entry for each item id. Adding 50 of item 1 and 5 of item 2 to 100 of item 1 gives 150
// and 5. CanAfford then gets the whole amount of an item in one entry.
void AddTo(std::vector<ItemsStruct>& sum, const std::vector<ItemsStruct>& cost) {
    for (const ItemsStruct& item : cost) {
        const auto known = std::ranges::find(sum, item.Id, &ItemsStruct::Id);
        if (known == sum.end())
            sum.push_back(item);
        else
            known->Num += item.Num;
    }
}

bool Refuse(std::string_view textKey) {
    SimTools::ShowStringTipHud(textKey);
    return false;
}

// Stops at the first item that the player is short of, so he gets one pop-up even if several are
// missing.
void ShowMissingItem(const std::vector<ItemsStruct>& cost) {
    for (const ItemsStruct& item : cost) {
        if (SimDataManager::Ins().GetResItemNum(item.Id) >= item.Num) continue;
        PopUpTools::CheckResLackPop(item.Id, item.Num);
        return ZaveDedi::EventMgr().Send(EventConfig::OnResourceNotEnough, {item.Id});
    }
}

// Several levels at once count as one upgrade.
void RaiseTo(HeroData& hero, int level) {
    while (hero.Lv < level) hero.Upgrade();
    PlayerManager::Ins().UpdateHeroUpgradeTimes(hero.CampType(), 1);
    // Saved once after the last level, not after each one.
    HeroSystemManager::Ins().SaveData();
    MatchDataManager::Ins().UpdateDressHeros();
}

}   // namespace

bool Train(HeroData& hero) {
    const std::vector<ItemsStruct> cost = GetUpgradeCost(hero, hero.Lv);
    if (cost.empty()) return Refuse("PART_FULL_LEVEL");
    // The level is raised only after the payment has succeeded, so a refusal leaves the hero as he
    // was.
    if (!SimDataManager::Ins().TrySpend(cost, HeroUpgradeConsume)) {
        Refuse("Tips_coin_error_1");
        ShowMissingItem(cost);
        return false;
    }
    RaiseTo(hero, hero.Lv + 1);
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
    // Sent after RaiseTo, so hero.Lv is the new level here and in the tracking below.
    ZaveDedi::EventMgr().Send(EventConfig::OnPartUpgrade, {.CampType = hero.CampType(), .Lv = hero.Lv, .Times = 1});
    ZaveDedi::EventMgr().Send(EventConfig::OnHeroLevelUp, {&hero});
    TASDK::Ins().Track(TAEvents::HeroLevel, TAParams::HeroLevel{hero.Cid, hero.CampType(), hero.Lv});
    return true;
}

int GetSpentPoints(HeroData& captain) {
    int spent = 0;
    for (const auto& [group, points] : captain.GetCostPoints()) spent += points;
    return spent;
}

// Adds up one level at a time and keeps the last total that the player can afford. With prices of
// 100, 150 and 200 and 300 in hand, the totals are 100, 250 and 450, so the result is two levels
// for 250. If even the first is too dear, it returns the present level and no cost.
Climb GetUpgradeToMaxLvCost(const HeroData& hero) {
    Climb climb{.Level = hero.Lv};
    while (true) {
        const std::vector<ItemsStruct> step = GetUpgradeCost(hero, climb.Level);
        std::vector<ItemsStruct> total = climb.Cost;
        AddTo(total, step);
        // At the highest level the step is empty and the total stays affordable, so without the
        // first check the loop would not end.
        if (step.empty() || !SimDataManager::Ins().CanAfford(total)) return climb;
        climb = {climb.Level + 1, std::move(total)};
    }
}

bool OneKeyTrain(HeroData& hero) {
    // Checked apart from the climb, which also stays at the present level when the player is
    // merely too poor. The two cases need different messages.
    if (GetUpgradeCost(hero, hero.Lv).empty()) return Refuse("PART_FULL_LEVEL");
    const Climb climb = GetUpgradeToMaxLvCost(hero);
    if (climb.Level == hero.Lv || !SimDataManager::Ins().TrySpend(climb.Cost, HeroUpgradeConsume))
        return Refuse("PART_LACK_RES");
    ZaveDedi::EventMgr().Send(EventConfig::OnPartUpgrade,
                              {.CampType = hero.CampType(), .Lv = hero.Lv, .Times = climb.Level - hero.Lv});
    RaiseTo(hero, climb.Level);
    SimTools::ShowStringTipHud("EQUIP_UPGRADE_SUCCESS");
    ZaveDedi::EventMgr().Send(EventConfig::OnHeroLevelUp, {&hero});
    return true;
}

}   // namespace game::HeroUpgrade
