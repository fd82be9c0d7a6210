#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"

namespace game {

// ActiveCenterCfg::ActiveType.
ENUM(EActivityType, EndlessGift = 1002, SeasonPass = 1003, ActiveFindTreasure = 1007)

struct ActivityData {
    int ActivityId = 0;     // its ActiveCenterCfg row
    int EndTimestamp = 0;   // seconds since 1970
};
RECORD(ActivityData, ActivityId, EndTimestamp)

// Which activity of each type runs. OperationActivityManager opens and closes them.
class OperationActivityData : public DataBlock {
public:
    OperationActivityData();
    Property<engine::OrderedMap<int, ActivityData>> ActivityDatas{this, "ActivityDatas"};   // by EActivityType
};

// A listener for the start and end of activities of one type.
class IOperationActivityLife {
public:
    virtual void OnActivityOpen(EActivityType type, int activeCfgId) = 0;
    virtual void OnActivityClose(EActivityType type, int activeCfgId) = 0;

protected:
    ~IOperationActivityLife() = default;
};

}   // namespace game
