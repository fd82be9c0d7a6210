/*
 * Hands out one shared SaveParams, held in a function-local static.
 */
#include "data/save/SaveParams.h"

#include "engine/core/PerRun.h"

namespace game {

SaveParams& SaveParams::Ins() {
    static engine::PerRun<SaveParams> params;
    return *params;
}

}   // namespace game
