#include "ui_common/city/CityEntries.h"

#include "engine/core/PerRun.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/collection/StableSort.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game::CityEntries {

namespace {

engine::PerRun<engine::OrderedMap<std::string, CityEntry>> entries;

// Entries are also registered before there is a window manager.
CityPresenter* OpenCity() {
    const auto* windows = engine::Host::Ins().Get<UIManager>();
    CityPresenter* city = windows ? windows->GetWindow<CityPresenter>() : nullptr;
    return city && city->GetIsLoadDone() ? city : nullptr;
}

}   // namespace

void Register(CityEntry entry) {
    if (const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry.Id)) entry.Order = int(*system);
    const std::string id = entry.Id;
    // The node reads the registry, so it follows when the entry is replaced or removed.
    RedDotManager::Ins().Register(id, nullptr, [id] {
        const CityEntry* current = Find(id);
        return current && current->HasRedDot && current->HasRedDot();
    });
    entries->Set(id, std::move(entry));
    RefreshAll();
}

void Remove(std::string_view id) {
    entries->Remove(id);
    RefreshAll();
}

void Refresh(std::string_view id) {
    if (CityPresenter* city = OpenCity()) city->RefreshEntry(id);
}

void RefreshAll() {
    if (CityPresenter* city = OpenCity()) city->RefreshAllBtn();
}

const CityEntry* Find(std::string_view id) { return entries->Find(id); }

std::vector<const CityEntry*> OfList(ECityListType list) {
    std::vector<const CityEntry*> found;
    for (const auto& [id, entry] : *entries)
        if (entry.List == list) found.push_back(&entry);
    engine::StableSortBy(found, [](const CityEntry* entry) { return entry->Order; });
    return found;
}

bool IsShown(const CityEntry& entry) {
    if (entry.RemainSeconds && entry.RemainSeconds() < 1) return false;
    if (entry.IsShown) return entry.IsShown();
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry.Id);
    return !system || SystemUnlockManager::Ins().CheckSystemCanShow(*system);
}

BtnState StateOf(std::string_view id) {
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(id);
    if (system && !SystemUnlockManager::Ins().CheckSystemUnlock(*system)) return BtnState::Lock;
    return RedDotManager::Ins().IsActive(id) ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

bool Open(std::string_view id, engine::Args args) {
    const CityEntry* entry = Find(id);
    if (!entry) return MainTabs::Open(id, std::move(args));
    if (!entry->Open) return false;
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(id);
    if (system && !SystemUnlockManager::Ins().CheckOrTell(*system)) return false;
    const auto open = entry->Open;   // it may remove its entry
    open(std::move(args));
    return true;
}

}   // namespace game::CityEntries
