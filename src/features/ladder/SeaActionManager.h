#pragma once

#include "engine/core/Callback.h"
#include "engine/render/Camera.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/tween/Tween.h"

namespace game {

// Moves the open sea of the main scene: the scenery scrolls past the player's ship, and at the end of a search the
// opponent's ship comes alongside. In the city the harbour covers it.
class SeaActionManager : public engine::Component {
public:
    static SeaActionManager* Ins();   // null outside the main scene

    void OnCreated() override;
    void OnFirst() override { ShipNormalMove(); }

    void ShipNormalMove();   // slowly, with the normal camera
    // Leaves the harbour and sails fast, with a wide camera. After one scroll the ship slows down again.
    void StartMatch();
    // Both ships sail to their battle positions, and then `onArrived` is called.
    void ShipMatchMove(engine::Callback<void()> onArrived);
    void ReturnToHarbour();

    engine::Ref<engine::Camera> seaCamera;   // draws the scenery in perspective; the main camera draws the ships

    // Heights are world units, times are seconds.
    float groupLoopWidth = -71;   // where a scroll of the scenery ends
    engine::Vector3 startPos = {0, 53, 1};
    float groupLoopTime = 100, matchingGroupLoopTime = 20;
    float normalOrthoSize = 10, matchOrthoSize = 15;
    float normalFieldOfView = 60, matchFieldOfView = 85;
    float cameraChangeTime = 3;
    float matchAnimWidth = 20;   // where the opponent's ship starts, and how far the scenery still moves
    float matchAnimTime = 3;

private:
    void Sail(float orthoSize, float fieldOfView, float scrollSeconds);
    void Zoom(float orthoSize, float seconds, float fieldOfView);
    void SetAtSea(bool isAtSea);

    engine::Node *_objects = nullptr, *_myShip = nullptr, *_enemyShip = nullptr, *_group = nullptr;
    engine::Tween _tweer, _zoom, _seaZoom, _fade;
};
AUTHORED(SeaActionManager, seaCamera, normalFieldOfView, matchFieldOfView, groupLoopWidth, startPos, groupLoopTime,
         matchingGroupLoopTime, normalOrthoSize, matchOrthoSize, cameraChangeTime, matchAnimWidth, matchAnimTime)

}   // namespace game
