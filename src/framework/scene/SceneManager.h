#pragma once

#include "engine/app/Host.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "framework/scene/BaseScene.h"

#include <memory>

namespace game {

// Switches between the scenes. All windows are destroyed on the way, and the managers are notified of the exit and the
// entry.
//
//     ZaveDedi::SceneMgr().LoadScene<XScene>({combatType, levelId});
class SceneManager : public engine::Module {
public:
    // The last step comes some frames later. A switch that is requested during another one is queued.
    template <class T>
    void LoadScene(engine::Args args = {}) {
        Spawn(_life, Switch([]() -> std::unique_ptr<BaseScene> { return std::make_unique<T>(); }, std::move(args)));
    }

    BaseScene* CurScene() const { return _curScene.get(); }   // null early in a switch
    template <class T>
    T* GetCurScene() const {   // null when another one is current
        return dynamic_cast<T*>(_curScene.get());
    }

    bool HasEnteredSim() const { return _hasEnteredSim; }   // the city was there before in this run

    void OnUpdate() override;

    // Nothing in the game calls this yet.
    bool IsSwitchScene() const { return _isSwitchScene; }

private:
    using MakeScene = std::unique_ptr<BaseScene> (*)();

    engine::Task<> Switch(MakeScene make, engine::Args args);
    std::string ClearPreScene();
    engine::Task<> Load(BaseScene& scene);

    std::unique_ptr<BaseScene> _curScene;
    bool _isSwitchScene = false;
    bool _hasEnteredSim = false;
    engine::Life _life;
};

}   // namespace game
