#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/task/Completion.h"
#include "engine/scene/Template.h"

#include <memory>
#include <string>

namespace engine {

// A scene that is loading. It finishes whether or not this handle is kept.
class SceneLoad {
public:
    bool IsDone() const { return _state->done.IsOver(); }   // also when there is no such scene, which is logged
    float Progress() const;                                 // 0 to 1

    auto operator co_await() const { return _state->done.operator co_await(); }

private:
    friend class SceneSwitcher;
    struct State {
        std::string location;
        Asset<SceneData> data;
        Completion<> done;
    };
    std::shared_ptr<State> _state;
};

// Replaces the active scene by another one, or by itself, at the end of a frame: all objects go that are not kept, then
// the new ones come. A second load waits for the first.
SceneLoad LoadScene(std::string location);

const std::string& ActiveScene();   // its name

}   // namespace engine
