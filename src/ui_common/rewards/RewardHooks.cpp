#include "ui_common/rewards/RewardHooks.h"

#include "engine/core/PerRun.h"

namespace game {

RewardHooks& RewardHooks::Ins() {
    static engine::PerRun<RewardHooks> hooks;
    return *hooks;
}

}   // namespace game
