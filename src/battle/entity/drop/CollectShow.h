#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

#include <string_view>

namespace game::battle {

// A pooled marker of earnings: an icon and an amount that rise over an entity for two seconds.
class CollectShow final : public engine::Component {
public:
    static constexpr float FLY_TIME = 2, UP_SPEED = 0.25f;

    // The sprite is a picture of the package Common.
    void SetContent(std::string_view sprite, std::string_view text);
    void SetPos(engine::Vector3 startPos);
    void OnGetPool();
    void OnReleasePool();

    void OnFrame() override;

    engine::Callback<void(CollectShow&)> OnFinished;   // set by its pool, to take it back

private:
    float _time = 0;
};

}   // namespace game::battle
