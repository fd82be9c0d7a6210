#pragma once

#include "engine/scene/Component.h"

namespace game::battle {

// Stands in the battle scene and passes the engine's steps on to GameManager. The battle is destroyed with it, so it is
// the scene's first object: the others are still there when it goes.
class XGameLauncher final : public engine::Component {
public:
    // Before the entities, whose components have order 0.
    static constexpr int Order = -10;

    // The scene has finished loading: from the next frame on, the battle is driven.
    void StartBattle() { _isStart = true; }

    void OnFrame() override;
    void OnPhysics() override;
    void OnQuit() override;
    void OnDestroyed() override;

private:
    bool _isStart = false;
};

}   // namespace game::battle
