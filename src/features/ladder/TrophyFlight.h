#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/ui/UiComponent.h"

#include <vector>

namespace game {

// An animation of trophies that burst apart and then fly to the trophy count one after the other.
class TrophyFlight {
public:
    static constexpr int MostIcons = 10;

    // The points are in units of the stage. Ends after the last landing.
    engine::Task<> PlayExplodeFlyAnim(engine::Ref<engine::UiComponent> stage, engine::Vector2 centre,
                                      engine::Vector2 target, int count,
                                      engine::Callback<void(int landedBefore)> onLanded);
    void Clear();   // removes the icons, also those in flight

private:
    engine::Task<> ShowExplode(engine::Ref<engine::UiComponent> stage, engine::Vector2 centre, int count);

    std::vector<engine::Ref<engine::UiObject>> _icons;
    int _landed = 0;
};

}   // namespace game
