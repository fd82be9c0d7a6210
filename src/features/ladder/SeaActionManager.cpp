#include "features/ladder/SeaActionManager.h"

#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiTweens.h"

namespace game {

using engine::Axis;
using engine::EaseType;

namespace {

constexpr float outOfSight = 100, zoomSeconds = 1, fadeSeconds = 0.35f;
constexpr engine::Vector3 myBattlePos = {-1, 0, 1}, enemyBattlePos = {2, 0, 1};

engine::PerRun<engine::Ref<SeaActionManager>> instance;

}   // namespace

SeaActionManager* SeaActionManager::Ins() { return instance->Get(); }

void SeaActionManager::OnCreated() {
    *instance = this;
    _objects = Object().Child("Object");
    _myShip = Object().Child("Object/myship");
    _enemyShip = Object().Child("Object/enemyship");
    _group = Object().Child("Object/Group");
}

void SeaActionManager::ShipNormalMove() { Sail(normalOrthoSize, normalFieldOfView, groupLoopTime); }

void SeaActionManager::StartMatch() {
    if (!_objects->Shown()) _group->SetPosition(startPos);   // starts a full scroll, since its duration is fixed
    SetAtSea(true);
    Sail(matchOrthoSize, matchFieldOfView, matchingGroupLoopTime);
}

void SeaActionManager::ShipMatchMove(engine::Callback<void()> onArrived) {
    _enemyShip->SetPosition({0, matchAnimWidth, _enemyShip->Position().z});
    _tweer.Kill();
    const float rest = _group->Position().y - matchAnimWidth;
    _tweer = TweenPosition(*_group, Axis::Y, rest, matchAnimTime).Ease(EaseType::SineOut);
    TweenPosition(*_myShip, myBattlePos, matchAnimTime).Ease(EaseType::SineOut);
    TweenPosition(*_enemyShip, enemyBattlePos, matchAnimTime).Ease(EaseType::SineOut).OnDone(std::move(onArrived));
    Zoom(normalOrthoSize, cameraChangeTime, normalFieldOfView);
}

void SeaActionManager::ReturnToHarbour() {
    ShipNormalMove();
    SetAtSea(false);
}

void SeaActionManager::Sail(float orthoSize, float fieldOfView, float scrollSeconds) {
    Zoom(orthoSize, zoomSeconds, fieldOfView);
    const engine::Vector3 enemy = _enemyShip->Position();
    _enemyShip->SetPosition({enemy.x, outOfSight, enemy.z});
    _tweer.Kill();
    _tweer = TweenPosition(*_group, Axis::Y, groupLoopWidth, scrollSeconds).Ease(EaseType::Linear).OnDone([this] {
        _group->SetPosition(startPos);
        ShipNormalMove();
    });
}

void SeaActionManager::Zoom(float orthoSize, float seconds, float fieldOfView) {
    _seaZoom.Kill();
    if (seaCamera) _seaZoom = TweenFieldOfView(*seaCamera, fieldOfView, zoomSeconds);
    _zoom.Kill();
    if (engine::Camera* camera = engine::Camera::Main()) _zoom = TweenCameraSize(*camera, orthoSize, seconds);
}

// Fades the harbour in or out. Afterwards only the harbour or only the sea is drawn.
void SeaActionManager::SetAtSea(bool isAtSea) {
    const engine::Node* panel = engine::Scene::Find("Harbour");
    engine::UiComponent* harbour = panel ? panel->Get<engine::UiPanel>()->Content() : nullptr;
    _objects->SetShown(true);
    if (!harbour) return;
    harbour->SetVisible(true);
    _fade.Kill();
    _fade = TweenAlpha(*harbour, isAtSea ? 0 : 1, fadeSeconds).OwnedBy(*this).OnDone([this, harbour, isAtSea] {
        harbour->SetVisible(!isAtSea);
        _objects->SetShown(isAtSea);
    });
}

}   // namespace game
