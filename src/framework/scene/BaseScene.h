#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Ref.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"
#include "engine/render/Camera.h"

#include <string>

namespace game {

enum class SceneType { SimScene = 1, XGame };

// A scene of the game: the city or a battle. SceneManager builds it for a switch and leaves it with the
// next one. The hooks are listed in the order of their calls.
//
//     class XScene : public BaseScene {
//         void ConfigScene() override { _name = "XGame"; _path = "Scenes/XGame"; _sType = SceneType::XGame; }
//         Task<> OnLoading() override;
//     };
class BaseScene : public engine::Referable {
public:
    virtual ~BaseScene() = default;

    const std::string& Name() const { return _name; }
    const std::string& Path() const { return _path; }   // of the scene asset
    SceneType Type() const { return _sType; }
    engine::Camera* MainCamera() const { return _mainCamera.Get(); }   // null before it loads

    float Progress() const { return _progress; }
    bool IsLoadedFinished() const { return _isLoadedFinished; }

    // When the player could begin, or came back from a pause, by the device's clock: the server's lags behind then.
    int64_t EnterTime = engine::Clock::DeviceNow();

    virtual void ConfigScene() = 0;   // sets name, path and type
    virtual void SetArgs(engine::Args args) { _args = std::move(args); }
    // Covers the screen until the switch is over. The name of the scene before is empty at the start of the game.
    virtual engine::Task<> ShowTypeLoading(std::string preSceneName);
    virtual void SetLocalSceneLoadProgress(float /*progress*/) {}   // 0 to 1
    virtual void OnEnter() {}
    virtual engine::Task<> OnLoading();
    virtual void CloseTypeLoading() {}
    virtual void OnLoadComplete() {}
    virtual void OnFrame() {}
    virtual void OnExit() {}

    // Nothing in the game calls this yet.
    bool IsLoadingFinished() const { return _isLoadingFinished; }

protected:
    engine::Args _args;   // that the scene was switched to with
    float _progress = 0;
    std::string _name, _path;
    SceneType _sType = SceneType::SimScene;

private:
    friend class SceneManager;

    void Enter();
    engine::Task<> Loading();
    void LoadComplete();

    engine::Ref<engine::Camera> _mainCamera;
    bool _isLoadingFinished = false, _isLoadedFinished = false;
};

}   // namespace game
