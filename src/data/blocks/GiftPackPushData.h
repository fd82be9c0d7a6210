#pragma once

#include "data/record/DataBlock.h"

#include <cstdint>

namespace game {

// Gift packs that are offered for a limited time. GiftPackPushManager owns the rules.
class GiftPackPushData : public DataBlock {
public:
    GiftPackPushData();
    Property<engine::OrderedMap<int, int64_t>> PushPackDict{this, "PushPackDict"};   // offered since, by pack
    Property<engine::OrderedMap<int, int64_t>> CDPackDict{this, "CDPackDict"};   // offered until, by pack that rests
    Property<int> PayLevel{this, "PayLevel"};                                    // for which GiftLevel was chosen first
    Property<int> GiftLevel{this, "GiftLevel"};                                  // how expensive the offers are
};

}   // namespace game
