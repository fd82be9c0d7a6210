#pragma once

#include "engine/core/Callback.h"
#include "engine/core/value/Value.h"
#include "framework/define/SystemDefine.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The area of the city that holds a button. The first three are lists; the others show only their first visible entry.
enum class ECityListType { Left = 1, Right, RightTop, Up = 99, SeasonPass, Vip, NoAd, PvP, MainTask };

// For an entry with a progress bar.
struct CityProgress {
    int Level = 0, Value = 0, Max = 0;
};

// A feature's button in the city. The feature registers it, and the city, tasks and the tutorial know features only by
// it:
//
//     CityEntries::Register({.Id = "Mail", .Open = OpenMails, .HasRedDot = HasNewMail});
//     CityEntries::Refresh("Mail");   // when a mail has arrived
//
// Every function may be left empty.
struct CityEntry {
    // A name of PlayerSystemUnlock, whose row then supplies the icon, the title and the lock; or any other unique name.
    std::string Id = {};
    ECityListType List = ECityListType::Left;
    engine::Callback<void(engine::Args)> Open = {};
    std::function<bool()> HasRedDot = {};
    std::function<bool()> IsShown = {};   // by default the unlock decides
    // A countdown on the button. At 0 the button disappears, and OnExpired is called once.
    std::function<int64_t()> RemainSeconds = {};
    static constexpr int64_t NotCounting = INT64_MAX;   // from RemainSeconds: the button keeps its title for now
    engine::Callback<void()> OnExpired = {};
    bool ShowsTime = true;   // false: it expires without showing the countdown
    std::function<CityProgress()> Progress = {};
    bool PlayAnim = false;   // the icon wiggles

    // For an entry without an unlock row.
    std::string Icon = {};
    std::string TitleKey = {};
    int Order = 1000;   // after the features, which are in the order of PlayerSystemUnlock
};

namespace CityEntries {

// These update the city if it is open.
void Register(CityEntry entry);   // replaces the entry with the same id
void Remove(std::string_view id);
// Call it when the answer of one of the entry's functions may have changed. It also takes the feature name of a tab.
void Refresh(std::string_view id);
void RefreshAll();

const CityEntry* Find(std::string_view id);
// In their order, hidden ones included.
std::vector<const CityEntry*> OfList(ECityListType list);

bool IsShown(const CityEntry& entry);
BtnState StateOf(std::string_view id);   // locked, or with or without a red dot

// Acts like a tap on the button or on the feature's tab: a locked feature shows what is missing. Returns whether it
// opened.
bool Open(std::string_view id, engine::Args args = {});

}   // namespace CityEntries

}   // namespace game
