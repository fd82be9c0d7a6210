#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/collection/OrderedMap.h"

#include <any>
#include <string>
#include <string_view>

namespace game {

// Keeps the assets that were loaded by path until the scene is left, so that each is loaded once.
class AssetCache {
public:
    // Returns null if there is no such asset or it is of another kind. A failed look-up is cached too.
    template <class T>
    const T* GetAssets(std::string_view path) {
        if (path.empty()) return LogNoPath(), nullptr;
        std::any* cached = _assets.Find(path);
        if (!cached) cached = &_assets.Set(path, engine::Assets::Load<T>(path));
        const auto* asset = std::any_cast<engine::Asset<T>>(cached);
        return asset ? asset->Get() : nullptr;
    }

    void ClearAssetCache() { _assets.clear(); }

private:
    static void LogNoPath();

    engine::OrderedMap<std::string, std::any> _assets;
};

}   // namespace game
