/*
 * Keeps a map from slot to hero uid in step with the slot stored in each hero's record. Init
 * builds the map from the records and then fills gaps with start heroes through EquipHero, the
 * same path that later changes take. Equipping and unloading clear a hero's old place with Vacate,
 * which updates both the map and the record, and finish with Commit. The leader skill is decided
 * when a hero is equipped, and again for the whole line-up when the Leader system unlocks.
 */
#include "features/hero/HeroRoleManager.h"

#include "data/DataManager.h"
#include "data/hero/HeroQuality.h"
#include "engine/core/Log.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "tables/HeroCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

// It must stay negative, because HeroSystemManager takes any index from 0 up as deployed.
constexpr int noSlot = -1;

bool IsCaptain(int cid) {
    const auto* row = FindRow<HeroCfg>(cid);
    return row && row->CampType == int(EFilterType::Captain);
}

// The answer depends on the hero's current slot, so ask only after the slot has been set.
bool CanLead(const HeroData& hero) {
    return hero.Quality() == HeroQuality::Legendary &&
           std::ranges::count(HeroRoleManager::LeaderSlots, hero.GetDressedIndex());
}

std::shared_ptr<HeroData> FindOrLog(std::string_view uid) {
    auto hero = HeroSystemManager::Ins().GetHero(uid);
    if (!hero) Log(LogLevel::Error, "传入UID= ", uid, " 的角色不存在!");
    return hero;
}

// The records were changed in place, so the roster has to be told before the match data is
// refreshed.
void Commit() {
    HeroSystemManager::Ins().SaveData();
    MatchDataManager::Ins().UpdateDressHeros();
}

}   // namespace

void HeroRoleManager::Init() {
    // The map must hold the current line-up before GiveStartHeros equips anyone, since EquipHero
    // looks there for the hero to displace.
    RefreshHeroRoleData();
    GiveStartHeros();
    _leaderUnlock = ZaveDedi::EventMgr().Add(EventConfig::SystemUnlockFirst, [this](const SystemFirstUnlock& system) {
        if (system.Name == engine::NameOf(PlayerSystemUnlock::Leader)) ActivateLeaders();
    });
}

void HeroRoleManager::RefreshHeroRoleData() {
    _roleDatas.clear();
    for (int slot = 0; slot < SlotCount; ++slot) _roleDatas.Set(slot, "");
    _roleDatas.Set(OcationCaptain, "");
    for (const auto& hero : HeroSystemManager::Ins().GetDressedHero()) {
        // If two records name one slot, the hero who comes first in the roster keeps it in the
        // map. The other record is left as it is.
        std::string& uid = _roleDatas[hero->GetDressedIndex()];
        if (uid.empty())
            uid = hero->Uid;
        else
            Log(LogLevel::Error, "存在同一位置上的角色，位置：", hero->GetDressedIndex());
    }
}

bool HeroRoleManager::EquipHero(std::string_view uid, int location) {
    // Valid are 0 to 7 and 100, so 8 and 99 are both refused.
    if (location < 0 || (location >= SlotCount && location != OcationCaptain)) {
        Log(LogLevel::Error, "穿戴角色位置错误! location = ", location);
        return false;
    }
    const auto hero = FindOrLog(uid);
    if (!hero) return false;

    // If the hero already stands in this slot, he is displaced here himself. That does no harm,
    // because the lines below put him back and work out his leader skill again.
    if (const auto displaced = HeroSystemManager::Ins().GetHero(_roleDatas.Get(location))) {
        Vacate(*displaced);
        displaced->LeaderSkillActive = false;
    }
    // He has to leave his old slot first, or the map would name him in two slots.
    Vacate(*hero);
    hero->SetDressedIndex(location);
    _roleDatas.Set(location, hero->Uid);
    // This comes after SetDressedIndex, because CanLead reads the new slot. A hero moved from slot
    // 0 to slot 1 loses the skill here.
    hero->LeaderSkillActive =
        CanLead(*hero) && SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Leader);
    Commit();
    return true;
}

void HeroRoleManager::UnloadHero(std::string_view uid) {
    const auto hero = FindOrLog(uid);
    if (!hero) return;
    Vacate(*hero);
    Commit();
}

void HeroRoleManager::ExchangeHeroIndex(std::string_view heroUid1, std::string_view heroUid2) {
    const auto first = FindOrLog(heroUid1), second = FindOrLog(heroUid2);
    if (!first || !second) return;
    // Both slots are read before anything moves. With the first hero in 2 and the second in 5, the
    // first call puts the first hero in 5 and sets the second to noSlot, and the second call then
    // needs the remembered 2.
    const int firstSlot = first->GetDressedIndex(), secondSlot = second->GetDressedIndex();
    if (secondSlot != noSlot) EquipHero(first->Uid, secondSlot);
    if (firstSlot != noSlot) EquipHero(second->Uid, firstSlot);
}

engine::OrderedMap<int, std::shared_ptr<HeroData>> HeroRoleManager::GetAllHeroWithLocation() const {
    engine::OrderedMap<int, std::shared_ptr<HeroData>> heros;
    // A uid whose hero is no longer in the roster is skipped, so callers never get a null hero.
    for (const auto& [slot, uid] : _roleDatas)
        if (auto hero = HeroSystemManager::Ins().GetHero(uid)) heros.Set(slot, std::move(hero));
    return heros;
}

std::shared_ptr<HeroData> HeroRoleManager::GetHeroDataWithCid(int cid) const {
    for (const auto& hero : GetLineUp())
        if (hero->Cid == cid) return hero;
    return nullptr;
}

std::vector<int> HeroRoleManager::GetHeroCidAndLvList() const {
    std::vector<int> list;
    for (const auto& hero : GetLineUp()) list.insert(list.end(), {hero->Cid, hero->Lv});
    return list;
}

// A hero's position in the list is his slot.
void HeroRoleManager::GiveStartHeros() {
    HeroSystemManager& roster = HeroSystemManager::Ins();
    const std::vector<int> ids = DataManager::GlobalInts("StartHero");
    // The captain also uses up a position: with the list hero, captain, hero, the slots become 0,
    // 100 and 2.
    if (roster.GetAllUnlockedHeros().empty())
        for (int slot = 0; const int id : ids) {
            EquipHero(roster.CreateHero(id, true).Uid, IsCaptain(id) ? OcationCaptain : slot);
            ++slot;
        }

    // This also covers a player who already has heroes but no captain. He gets the first captain
    // in the list, who replaces whoever holds the captain slot.
    if (!roster.GetAllUnlockedHeros(EFilterType::Captain).empty()) return;
    const auto captain = std::ranges::find_if(ids, IsCaptain);
    if (captain == ids.end()) return Log(LogLevel::Error, "StartHero中没有船长角色，请检查配置");
    EquipHero(roster.CreateHero(*captain, true).Uid, OcationCaptain);
}

// Heroes who were equipped before the unlock got an inactive skill from EquipHero, so it is
// switched on for them here.
void HeroRoleManager::ActivateLeaders() {
    for (const auto& hero : GetLineUp()) {
        if (!CanLead(*hero)) continue;
        hero->LeaderSkillActive = true;
        Commit();
    }
}

// If two heroes' records name the same slot, the map has only one of them, and removing the other must leave it there.
void HeroRoleManager::Vacate(HeroData& hero) {
    if (std::string* uid = _roleDatas.Find(hero.GetDressedIndex()); uid && *uid == hero.Uid) uid->clear();
    hero.SetDressedIndex(noSlot);
}

}   // namespace game
