#include "data/items/ItemEffects.h"

#include "engine/core/PerRun.h"

namespace game {

ItemEffects& ItemEffects::Ins() {
    static engine::PerRun<ItemEffects> effects;
    return *effects;
}

}   // namespace game
