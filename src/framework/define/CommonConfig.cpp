#include "framework/define/CommonConfig.h"

#include "engine/core/PerRun.h"

namespace game {

CommonConfig& CommonConfig::Ins() {
    static engine::PerRun<CommonConfig> config;
    return *config;
}

}   // namespace game
