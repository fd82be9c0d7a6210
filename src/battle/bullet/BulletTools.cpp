/*
 * Measures game time in ticks of 1/60 s and builds waits, sprite animation and target searches on
 * it. BasicAnimation asks its Timer when to step, shows the sprite and then sets the renderer's
 * visibility for the flicker, while HomingCalc uses a Timer to space out its scene searches. The
 * free functions keep no state and answer questions about the screen, the board and an object's
 * turn.
 */
#include "battle/bullet/BulletTools.h"

#include "battle/bullet/GlobalShotManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;
using engine::Vector2;

// Compares before adding: from 0, with limit 2 and one tick per call, the third call fires. The
// firing call drops any surplus time.
bool Timer::Run(float limit) {
    Flag = counter >= limit;
    counter = Flag ? reset : counter + deltaCounter();
    return Flag;
}

bool Timer::RunOnce(float limit) {
    // Stays fired whatever the limit, until Reset. Adding comes first here, so limit 2 fires on
    // the second one-tick call.
    if (Flag) return true;
    counter += deltaCounter();
    Flag = counter >= limit;
    return Flag;
}

engine::Task<> CoroutineExt::DoForFrames(float frames, engine::Callback<void(float)> action) {
    // With 3 frames of one tick the action gets 0, 1 and 2; with 0 or less there is neither a call
    // nor a wait.
    for (float counter = 0; counter < frames;) {
        if (action) action(counter);
        counter += Timer::deltaCounter();
        co_await engine::NextFrame();
    }
}

engine::Task<> CoroutineExt::WaitForFrames(float frames) { return DoForFrames(frames, nullptr); }

engine::Task<> CoroutineExt::WaitForFramesDo(float frames, engine::Callback<void()> action) {
    co_await WaitForFrames(frames);
    action();
}

bool CalcObject::IsOffScreen(Vector2 position, Vector2 margin) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return false;
    const engine::ScreenPoint point = camera->WorldToScreen(position.WithZ());
    return point.x < -margin.x || point.y < -margin.y || point.x > float(camera->PixelWidth()) + margin.x ||
           point.y > float(camera->PixelHeight()) + margin.y;
}

bool CalcObject::IsOutBounds(Vector2 position) { return IsOffScreen(position, {}); }

bool CalcObject::IsOutBounds(const Node& node) {
    return IsOffScreen(node.Position().Plane(), GlobalShotManager::Instance().OutBoundsRange);
}

bool CalcObject::IsOutRange(const Node& node, Vector2 point, float range) {
    return Distance(node.Position().Plane(), point) > range;
}

float CalcObject::getMaxScreenDistance() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return 0;
    const float aspect = camera->Aspect();
    // Upright and wide screens count alike: Size 5 with aspect 1.6 or 0.625 gives 1.25 × 2 × 5 ×
    // 1.6 = 20.
    return 1.25f * 2 * camera->Size * (aspect > 1 ? aspect : 1 / aspect);
}

engine::Rotation CalcObject::VectorToRotationSlerp(const engine::Rotation& rotation, Vector2 target, float speed) {
    return Blend(rotation, engine::Rotation::AboutZ(engine::AngleOf(target)), engine::Clock::Dt() * speed);
}

float TurnOf(const Node& node) { return node.Angles().z; }

void SetTurn(Node& node, float angle) { node.SetWorldRotation(engine::Rotation::AboutZ(angle)); }

float TriangleWave(float x) { return 1 - std::abs(x - 2 * std::floor(x / 2) - 1); }

bool IsOffBoard(const Node& node) { return node.Position().x >= 100; }

void Utilities::Warn(std::string_view message, std::initializer_list<const Node*> objects) {
    std::string names;
    for (const Node* object : objects)
        if (object) names += object->Name() + "; ";
    engine::Log(engine::LogLevel::Warning, "WARNING: ", message, " | Object(s): ", names);
}

BasicAnimation::BasicAnimation(engine::SpriteRenderer* rend, const std::vector<engine::SpritePtr>& frames,
                               int startFrame, bool flickerSkipFrames)
    : _frames(&frames), _rend(rend), _flickerSkipFrames(flickerSkipFrames) {
    Reset(startFrame);
}

void BasicAnimation::SetFrameNum(int frame) {
    if (Count() == 0) return;
    // On the last frame the argument is ignored: with 4 sprites, 3 is followed by 0, which is how
    // Animate loops.
    _frameNum = _frameNum == Count() - 1 ? 0 : std::clamp(frame, 0, Count() - 1);
    Show(_frameNum);
}

void BasicAnimation::Animate(int skip) {
    if (Count() == 0) return;
    if (Count() == 1) return SyncAnimate(0);
    // Time gathered under another interval must not trigger a step.
    if (skip != _previousSkip) _timer.Reset();
    if (_timer.Run(float(skip))) SetFrameNum(_frameNum + 1);
    Flicker(_timer.Flag);
    _previousSkip = skip;
}

bool BasicAnimation::AnimateOnce(int skip) {
    if (_timer.Run(float(skip))) {
        // Tested before SetFrameNum, which would wrap to the first sprite. With 3 sprites, two
        // firings show 1 and 2, and the third returns true.
        if (_stopNextFrame) return true;
        SetFrameNum(_frameNum + 1);
        _stopNextFrame = _frameNum >= Count() - 1;
    }
    Flicker(_timer.Flag);
    return false;
}

void BasicAnimation::SyncAnimate(int frame) {
    Show(frame);
    // Here _previousSkip holds the last frame, not an interval.
    Flicker(frame != _previousSkip);
    _previousSkip = frame;
}

void BasicAnimation::Reset(int startFrame) {
    SetFrameNum(startFrame);
    _timer.Reset();
    _flickerToggle = true;
    _stopNextFrame = false;
}

void BasicAnimation::Show(int frame) {
    if (_rend && Count() > 0) _rend->Sprite = (*_frames)[size_t(std::clamp(frame, 0, Count() - 1))];
}

// With _flickerSkipFrames a new sprite is visible and each further call toggles it; otherwise each
// call enables the renderer.
void BasicAnimation::Flicker(bool isNewFrame) {
    if (isNewFrame)
        _flickerToggle = true;
    else if (_flickerSkipFrames)
        _flickerToggle = !_flickerToggle;
    if (_rend) _rend->SetEnabled(_flickerToggle);
}

Node* HomingCalc::findClosestObject(const Node& from, std::string_view tag) {
    Node* closest = nullptr;
    float shortest = 0;
    for (Node* tagged : engine::Scene::FindTag(tag)) {
        const float distance = Distance(tagged->Position(), from.Position());
        // The first candidate is taken at any distance, since shortest has no meaning before it.
        // On a tie the earlier one stays.
        if (closest && distance >= shortest) continue;
        closest = tagged;
        shortest = distance;
    }
    return closest;
}

void HomingCalc::recalcClosestObject(const Node& from, engine::Ref<Node>& target, int interval, std::string_view tag) {
    // The timer runs even with an empty tag. A search that finds nothing clears the target.
    if (recalcTimer.Run(float(interval)) && !tag.empty()) target = findClosestObject(from, tag);
}

bool HomingCalc::isWithinRadius(const Node& from, const Node* target, float radius) {
    if (!target) return false;
    const engine::Vector3 way = target->Position() - from.Position();
    // With radius 2 an offset of (1.9, 1.9) passes, though it is about 2.69 away.
    return std::abs(way.x) <= radius && std::abs(way.y) <= radius;
}

}   // namespace game::battle
