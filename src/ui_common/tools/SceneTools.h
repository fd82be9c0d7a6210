#pragma once

#include "engine/draw/Rect.h"
#include "engine/draw/pixel/Pixels.h"
#include "engine/scene/Node.h"

#include <span>
#include <string_view>
#include <vector>

namespace engine {
class Camera;
}

// Finds scenes, scene objects and places in the world.
namespace game::CommonTools {

// Nothing in the game calls these yet.
int GetCurScene();   // 1 in the city, 2 in a battle, otherwise 0

// Looks for a name or a path below the parent, then below each child, depth first. Unlike Node::FindBelow it also finds
// hidden objects. Returns null if there is none.
engine::Node* FindChild(const engine::Node& parent, std::string_view path);
template <class T>
T* FindChild(const engine::Node& parent, std::string_view path) {
    const engine::Node* found = FindChild(parent, path);
    return found ? found->Get<T>() : nullptr;
}

bool IsSBEditorScene();   // the sandbox for trying out bullets
// Draws what the camera sees in a part of the screen, in pixels with y down. Returns null without a camera.
engine::ImagePtr CaptureCamera(const engine::Camera* camera, const engine::PixelRect& rectangle);

// The box around the world positions of the objects; all zero for an empty list.
struct PositionBox {
    engine::Vector3 Center;
    float Width = 0, Height = 0;
};
PositionBox GetTransList_CenterForPosition(std::span<const engine::Node* const> objects);

engine::Vector3 RotateVector(engine::Vector3 direction, float degrees, engine::Vector3 axis);

// Evenly spaced points on a circle in the x-y plane, starting on the x axis. Despite the name, nothing is random.
std::vector<engine::Vector3> GenerateRandomPositions(engine::Vector3 center, float radius, int count);

}   // namespace game::CommonTools
