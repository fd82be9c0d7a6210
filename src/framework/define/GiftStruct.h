#pragma once

#include "engine/core/OrderedMap.h"

namespace game {

struct ShopGiftPackCfg;

// A gift pack as windows offer it.
struct GiftStruct {
    int Id = 0;
    const ShopGiftPackCfg* Config = nullptr;
    int ResidueNum = 0;                    // how often it can still be bought
    engine::OrderedMap<int, int> RwdDic;   // item to count
};

}   // namespace game
