#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <utility>

namespace game::battle {

enum class SupplyType { Medical = 1, Gold, Wood, Stone, Teammate };

struct SupplyConfig {
    int Id = 0;
    SupplyType type = SupplyType::Medical;
    std::string path, name;
};

// The base of pooled supply pickups. No battle places any yet.
class CollectableItem : public engine::Component {
public:
    virtual void OnGetPool(SupplyConfig config) {
        _config = std::move(config);
        _isShow = true;
    }
    void OnReleasePool() { _isShow = false; }

    const SupplyConfig& Config() const { return _config; }
    bool IsShow() const { return _isShow; }

private:
    SupplyConfig _config;
    bool _isShow = false;
};

}   // namespace game::battle
