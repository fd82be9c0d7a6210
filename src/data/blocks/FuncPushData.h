#pragma once

#include "data/record/DataBlock.h"

#include <functional>
#include <string>
#include <string_view>

namespace game {

// Which pop-ups the player has seen. Only the keys count, not their values.
class FuncPushData : public DataBlock {
    using Flags = engine::OrderedMap<std::string, bool>;

public:
    FuncPushData();
    Property<Flags> FuncPush{this, "FuncPush"};         // of old saves: opened features by name
    Property<Flags> PushFlag{this, "PushFlag"};         // for good; opened features by KeyOf
    Property<Flags> DayPushFlag{this, "DayPushFlag"};   // today

    // The key in PushFlag of an opened feature, by its name in PlayerSystemUnlock.
    static std::string KeyOf(std::string_view system) { return "SystemUnlock_" + std::string(system); }

    bool OnCompatible(const engine::Json& stored, int oldVer) override;
};

}   // namespace game
