/*
 * Gives access to the saved roster, a map from uid to shared hero records, and derives the hero
 * lists from it by filtering. The map is changed through Edit, and SaveData uses the same call to
 * report records that were changed in place. New heroes enter through CreateHero, which stores the
 * record before it announces and tracks it. CardExchange builds on that and pays out chips for the
 * cards that are left over.
 */
#include "features/hero/HeroSystemManager.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/table/Rows.h"
#include "net/sdk/TASDK.h"
#include "tables/HeroCfg.h"

#include <algorithm>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

HeroSystemData& Roster() { return GetData<HeroSystemData>(); }

}   // namespace

HeroData& HeroSystemManager::CreateHero(int cid, bool isInit) {
    const auto* row = FindRow<HeroCfg>(cid);
    // A hero without a row still gets a record, at level 1. A start level of 0 or less in the row
    // is raised to 1.
    const auto hero = std::make_shared<HeroData>(cid, row ? std::max(1, row->HeroLevel) : 1);
    while (Roster().AllHeros->Has(hero->Uid)) hero->Uid = engine::NewGuid();   // a repeated seed repeats the ids
    // The hero joins before the event goes out, so listeners can already find him in the roster.
    AddHero(hero);
    if (!isInit) ZaveDedi::EventMgr().Send(EventConfig::OnHeroUnlock, HeroUnLockEventMessage{cid});
    TASDK::Ins().Track(TAEvents::HeroGet, TAParams::HeroGet{{cid}});
    // The roster shares ownership of the record, so the reference stays valid after the local
    // pointer is gone, for as long as someone holds the record.
    return *hero;
}

void HeroSystemManager::AddHero(std::shared_ptr<HeroData> hero) {
    if (!hero) return Log(LogLevel::Error, "传入英雄数据为空，请检查！");
    // The record already stored under this uid stays, and the new one is not taken over.
    if (Roster().AllHeros->Has(hero->Uid)) return Log(LogLevel::Warning, "该英雄已经存在，无需再次添加！");
    Roster().AllHeros.Edit().Set(hero->Uid, hero);
    PlayerManager::Ins().UpdateAvatorUnlockState();
}

void HeroSystemManager::RemoveHero(std::string_view uid) {
    if (!Roster().AllHeros->Has(uid)) return Log(LogLevel::Error, "UID = ", uid, " 的英雄不存在！");
    Roster().AllHeros.Edit().Remove(uid);
}

void HeroSystemManager::RemoveHero(const std::shared_ptr<HeroData>& hero) {
    if (!hero) return Log(LogLevel::Error, "传入英雄数据为空，请检查！");
    RemoveHero(std::string(hero->Uid));   // a copy, since the removal may free the record
}

std::shared_ptr<HeroData> HeroSystemManager::GetHero(std::string_view uid) const { return Roster().AllHeros->Get(uid); }

HeroData* HeroSystemManager::FindHeroDataByCid(int cid) const { return Roster().FindByCid(cid); }

// Also gives null for an owned hero whose row is missing or not marked IsShow, where
// FindHeroDataByCid still finds him.
HeroData* HeroSystemManager::GetHeroByCid(int cid) const {
    HeroData* hero = FindHeroDataByCid(cid);
    return hero && hero->Config() && hero->Config()->IsShow != 0 ? hero : nullptr;
}

HeroList HeroSystemManager::GetAllUnlockedHeros(EFilterType filterType, bool excludeDressed) const {
    HeroList heros = Roster().ShownHeros();
    // The filter works on this function's own list, so erasing here leaves the roster untouched.
    std::erase_if(heros, [&](const auto& hero) {
        return !hero->IsOfCamp(filterType) || (excludeDressed && hero->GetDressedIndex() >= 0);
    });
    return heros;
}

std::vector<const HeroCfg*> HeroSystemManager::GetAllLockedHeros(EFilterType filterType) const {
    std::vector<const HeroCfg*> locked;
    for (const HeroCfg& row : AllRows<HeroCfg>()) {
        const bool isOfCamp = filterType == EFilterType::All || row.CampType == int(filterType);
        // Ownership is checked by hero id and not by uid, so one record of any level is enough to
        // take the hero off this list.
        if (row.IsShow != 0 && isOfCamp && !FindHeroDataByCid(row.ID)) locked.push_back(&row);
    }
    return locked;
}

HeroList HeroSystemManager::GetDressedHero(EFilterType campType) const {
    HeroList heros = GetAllUnlockedHeros(campType);
    std::erase_if(heros, [](const auto& hero) { return hero->GetDressedIndex() < 0; });
    return heros;
}

HeroSystemManager::ExchangeItems HeroSystemManager::GetHeroExchangeItemId(int cid) {
    const auto* row = FindRow<HeroCfg>(cid);
    if (!row) return {};
    // ChipToHero is a pair, first the chip's id and then the number of chips per card. A row must
    // have both.
    return {row->ItemHeroID, row->ChipToHero[0], row->ChipToHero[1]};
}

bool HeroSystemManager::CardExchange(int cardId, int num, bool simulate) {
    const HeroCfg* row = HeroTool::FindHeroCfgByCardId(cardId);
    if (!row || num < 1) return false;
    // This is decided before CreateHero runs, since afterwards the hero would be found in any
    // case.
    const bool isNew = !FindHeroDataByCid(row->ID);
    if (simulate) return isNew;
    // One card pays for a new hero. With 3 cards at 10 chips each, a new hero leaves 2 cards and
    // brings 20 chips, while an owned one brings 30.
    const int tooMany = isNew ? num - 1 : num;
    if (isNew) CreateHero(row->ID, false);
    const ExchangeItems items = GetHeroExchangeItemId(row->ID);
    // The product is formed in 64 bits and then clamped, so a large number of cards can't overflow
    // an int.
    if (tooMany > 0)
        SimDataManager::Ins().ChangeResItemNum(items.ChipId, engine::ClampToInt(int64_t(tooMany) * items.ChipCount),
                                               TAEvents::NewResChangeReason::CardExchange);
    return isNew;
}

// Asking for write access is what marks the roster as changed, so the result of Edit isn't needed.
void HeroSystemManager::SaveData() { Roster().AllHeros.Edit(); }

std::vector<ItemsStruct> HeroSystemManager::GetMixMaterItems(std::span<const int> itemIds) const {
    const auto owned = SimDataManager::Ins().GetSingleItemByType(GameConfig::ResourceType::HeroCompose);
    std::vector<ItemsStruct> items;
    // The result follows the order of itemIds. An id that isn't owned is left out, and one that is
    // listed twice appears twice.
    for (const int id : itemIds)
        if (const auto item = std::ranges::find(owned, id, &ItemsStruct::Id); item != owned.end())
            items.push_back(*item);
    return items;
}

}   // namespace game
