#pragma once

#include "engine/core/Value.h"
#include "framework/define/SystemDefine.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Where a button stands in the city.
enum class ECityListType { Left = 1, Right, RightTop };

// A feature's button in the city and what stands behind it. The feature registers it; the city, its tabs, tasks and the
// tutorial know features only by this:
//
//     CityEntries::Register({.Id = "Mail", .List = ECityListType::RightTop, .Open = OpenMails, .HasRedDot =
//     HasNewMail});
struct CityEntry {
    std::string Id = {};   // its name in PlayerSystemUnlock, whose row has its icon and its lock; or any other name
    ECityListType List = ECityListType::Left;
    std::function<void(engine::Args)> Open = {};
    std::function<bool()> HasRedDot = {};          // none: never
    std::function<bool()> IsShown = {};            // none: as its unlock says
    std::function<int64_t()> RemainSeconds = {};   // counted down below the button, which goes at 0
    bool PlayAnim = false;                         // wants to be noticed

    // Of one without an unlock.
    std::string Icon = {};
    int Order = 1000;   // behind the features, which stand in the order of PlayerSystemUnlock
};

namespace CityEntries {

void Register(CityEntry entry);   // replaces the one of the same name
void Remove(std::string_view id);

const CityEntry* Find(std::string_view id);
// In their order, hidden ones included.
std::vector<const CityEntry*> OfList(ECityListType list);

BtnState StateOf(std::string_view id);   // locked, or whether something waits for the player there

// As a tap on its button: locked features tell what is missing. False when it did not open.
bool Open(std::string_view id, engine::Args args = {});

}   // namespace CityEntries

}   // namespace game
