#include "framework/asset/AssetCache.h"

#include "engine/core/Log.h"

namespace game {

void AssetCache::LogNoPath() { engine::Log(engine::LogLevel::Warning, "资源名不能为空!"); }

}   // namespace game
