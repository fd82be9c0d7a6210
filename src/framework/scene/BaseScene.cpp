/*
 * Wraps a scene's hooks in three steps for SceneManager, Enter, Loading and LoadComplete; the last
 * two set their flag only once their hook is over.
 */
#include "framework/scene/BaseScene.h"

namespace game {

using engine::Task;

Task<> BaseScene::ShowTypeLoading(std::string) { co_await engine::NextFrame(); }
Task<> BaseScene::OnLoading() { co_await engine::NextFrame(); }

void BaseScene::Enter() {
    _isLoadingFinished = _isLoadedFinished = false;
    OnEnter();
}

Task<> BaseScene::Loading() {
    co_await engine::NextFrame();
    _mainCamera = engine::Camera::Main();
    co_await OnLoading();
    _isLoadingFinished = true;
}

void BaseScene::LoadComplete() {
    OnLoadComplete();
    _isLoadedFinished = true;
}

}   // namespace game
