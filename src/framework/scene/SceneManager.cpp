/*
 * Runs a scene switch as one coroutine over several frames: it leaves the current scene, makes and
 * configures the next, covers the screen, loads the asset, and then takes the scene through Enter,
 * Loading and LoadComplete. _isSwitchScene lets one switch run at a time. OnUpdate passes frames
 * to the current scene, and there is none from ClearPreScene until the new one was entered.
 */
#include "framework/scene/SceneManager.h"

#include "engine/core/Clock.h"
#include "engine/core/ScopedFlag.h"
#include "engine/core/event/Hooks.h"
#include "engine/core/task/Loop.h"
#include "engine/scene/SceneLoad.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"

namespace game {
namespace {

void Notify(engine::EventName event, BaseScene& scene) { ZaveDedi::StrEventMgr().Notify(event, {&scene}); }

}   // namespace

void SceneManager::OnUpdate() {
    if (_curScene) _curScene->OnFrame();
}

engine::Task<> SceneManager::Switch(MakeScene make, engine::Args args) {
    while (_isSwitchScene) co_await engine::NextFrame();
    // No wait lies between the check above and this flag, so of several waiting switches one goes
    // on and the others wait again.
    const engine::ScopedFlag switching(_isSwitchScene);

    const std::string preSceneName = ClearPreScene();
    SoundManager::Ins().StopBgm();
    std::unique_ptr<BaseScene> made = make();
    BaseScene& scene = *made;
    scene.ConfigScene();
    scene.SetArgs(std::move(args));
    co_await scene.ShowTypeLoading(preSceneName);
    engine::Clock::SetTimeScale(1);

    // A scene that is loaded again is unloaded first.
    if (preSceneName == scene.Name()) co_await engine::LoadScene("Scenes/Loading");
    co_await Load(scene);
    scene.Enter();
    Notify(ZKLiteEventConfig::Scene::EnterScene, scene);
    // It gets OnFrame from here on, while Loading is still under way.
    _curScene = std::move(made);
    co_await scene.Loading();
    scene.CloseTypeLoading();
    scene.LoadComplete();
    if (scene.Name() == CommonConfig::SceneConfig::SimSceneName) _hasEnteredSim = true;
}

// Returns the name of the scene that was left, or an empty string.
std::string SceneManager::ClearPreScene() {
    if (!_curScene) return "";
    std::string name = _curScene->Name();
    ZaveDedi::UIMgr().CleanAll();
    _curScene->OnExit();
    Notify(ZKLiteEventConfig::Scene::ExitScene, *_curScene);
    // Freed later, because one of its own steps may have requested the switch.
    engine::Defer([left = std::shared_ptr<BaseScene>(std::move(_curScene))] {});
    return name;
}

engine::Task<> SceneManager::Load(BaseScene& scene) {
    const engine::SceneLoad load = engine::LoadScene(scene.Path());
    while (!load.IsDone()) {
        co_await engine::NextFrame();
        // Asked again, as it may have finished during the frame.
        if (!load.IsDone()) scene.SetLocalSceneLoadProgress(load.Progress());
    }
}

}   // namespace game
