#pragma once

#include "data/record/DBNameConfig.h"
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
    Property<Flags> PushFlag{this, "PushFlag"};         // for good; an opened feature as "SystemUnlock_" with its name
    Property<Flags> DayPushFlag{this, "DayPushFlag"};   // today

    bool OnCompatible(const engine::Json& stored, int oldVer) override;
};

}   // namespace game
