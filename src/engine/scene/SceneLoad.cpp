#include "engine/scene/SceneLoad.h"

#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Scheduler.h"
#include "engine/core/task/Task.h"
#include "engine/scene/Copier.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"

#include <deque>

namespace engine {

// Loads the requested scenes one after the other.
class SceneSwitcher {
public:
    SceneLoad Add(std::string location) {
        SceneLoad load;
        load._state = std::make_shared<SceneLoad::State>(SceneLoad::State{std::move(location), {}, {}});
        _waiting.push_back(load);
        if (!_isWorking) Spawn(_life, Work(*this));
        return load;
    }

    std::string Active;

private:
    // A task that waited for a scene may request the next one inside its Resolve.
    static Task<> Work(SceneSwitcher& self) {
        self._isWorking = true;
        while (!self._waiting.empty()) {
            SceneLoad::State& load = *self._waiting.front()._state;
            load.data = Assets::LoadAsync<SceneData>(load.location);
            co_await load.data;
            Completion<> switched;
            Defer([&self, &load, switched]() mutable {
                if (load.data) self.Switch(*load.data);
                switched.Resolve();
            });
            co_await switched;
            const SceneLoad done = self._waiting.front();
            self._waiting.pop_front();
            done._state->done.Resolve();
        }
        self._isWorking = false;
    }

    void Switch(const SceneData& data) {
        World::Get().DestroyRoots(false);
        Active = data.Name;
        detail::RestartPhysicsClock();
        Copier copier;
        for (const TemplatePtr& object : data.Objects) copier.Add(object->Root(), nullptr, object->Root().Name());
        copier.Finish();
        Assets::UnloadUnused();
    }

    std::deque<SceneLoad> _waiting;   // the first one is being loaded
    bool _isWorking = false;
    Life _life;
};

namespace {
PerRun<SceneSwitcher> switcher;
}

float SceneLoad::Progress() const {
    constexpr float loaded = 0.9f;   // the rest is the switch itself
    return IsDone() ? 1 : _state->data.Progress() * loaded;
}

SceneLoad LoadScene(std::string location) { return switcher->Add(std::move(location)); }
const std::string& ActiveScene() { return switcher->Active; }

}   // namespace engine
