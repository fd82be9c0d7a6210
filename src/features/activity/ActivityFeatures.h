#pragma once

#include "data/blocks/OperationActivityData.h"
#include "framework/define/SystemDefine.h"

#include <span>
#include <typeinfo>

namespace game {

// What OperationActivityManager needs to know of the feature behind a type of activity.
struct ActivityFeature {
    EActivityType Type;
    const std::type_info& Presenter;   // of its window
    BtnState (*GetBtnState)();
    // Where the player's progress is stored. It hears when the activity opens and closes.
    DataBlock& (*Data)();
    IOperationActivityLife& (*Life)();
    // How often the player has taken each gift of a round, if the feature sells gifts, and what makes them new again.
    engine::OrderedMap<int, int> (*GetGiftTimes)(int round) = [](int) { return engine::OrderedMap<int, int>(); };
    void (*ResetGifts)(int activityId) = [](int) {};
};

std::span<const ActivityFeature> ActivityFeatures();
// Returns null for a type that no feature knows.
const ActivityFeature* FindActivityFeature(EActivityType type);

}   // namespace game
