#include "ui_common/city/CityEntries.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/PerRun.h"
#include "engine/core/StableSort.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game::CityEntries {

namespace {

engine::PerRun<engine::OrderedMap<std::string, CityEntry>> entries;

}   // namespace

void Register(CityEntry entry) {
    if (const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry.Id)) entry.Order = int(*system);
    const std::string id = entry.Id;
    entries->Set(id, std::move(entry));
}

void Remove(std::string_view id) { entries->Remove(id); }

const CityEntry* Find(std::string_view id) { return entries->Find(id); }

std::vector<const CityEntry*> OfList(ECityListType list) {
    std::vector<const CityEntry*> found;
    for (const auto& [id, entry] : *entries)
        if (entry.List == list) found.push_back(&entry);
    engine::StableSortBy(found, [](const CityEntry* entry) { return entry->Order; });
    return found;
}

BtnState StateOf(std::string_view id) {
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(id);
    if (system && !SystemUnlockManager::Ins().CheckSystemUnlock(*system)) return BtnState::Lock;
    return RedDotManager::Ins().IsActive(id) ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

bool Open(std::string_view id, engine::Args args) {
    const CityEntry* entry = Find(id);
    if (!entry || !entry->Open) return false;
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(id);
    if (system && !SystemUnlockManager::Ins().CheckOrTell(*system)) return false;
    const auto open = entry->Open;   // it may take its entry away
    open(std::move(args));
    return true;
}

}   // namespace game::CityEntries
