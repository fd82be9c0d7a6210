#pragma once

#include "framework/asset/AssetCache.h"
#include "framework/manager/BaseManager.h"

namespace game {

// The assets of the city's windows and effects. They are released when the city is left.
class SimCacheManager : public BaseManager<SimCacheManager>, public AssetCache {};

}   // namespace game
