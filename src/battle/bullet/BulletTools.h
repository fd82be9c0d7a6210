#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Task.h"
#include "engine/math/Rotation.h"
#include "engine/render/Sprite.h"

#include <initializer_list>
#include <string_view>
#include <vector>

namespace engine {
class Node;
class SpriteRenderer;
}   // namespace engine

// The small tools that patterns, fire scripts and shots share.
namespace game::battle {

// Counts ticks of 1/60 s of game time. Each Run or RunOnce adds the time of the current frame or physics step.
struct Timer {
    Timer() = default;
    explicit Timer(float startsAt) : counter(startsAt), reset(startsAt) {}

    // Fires on the first call at or past the limit, and starts over. Both return Flag.
    bool Run(float limit);
    // Fires when it reaches the limit, and stays fired.
    bool RunOnce(float limit);
    void Reset() { *this = Timer(reset); }
    void ForceFlag(float limit) { counter = limit; }
    static float deltaCounter() { return engine::Clock::Ticks60(); }

    bool Flag = false;
    float counter = 0, reset = 0;
};

namespace CoroutineExt {
// Calls the action in every frame with the ticks that have passed.
engine::Task<> DoForFrames(float frames, engine::Callback<void(float)> action);
engine::Task<> WaitForFrames(float frames);
engine::Task<> WaitForFramesDo(float frames, engine::Callback<void()> action);
}   // namespace CoroutineExt

// Angles and distances are in engine/math: AngleTo, DirectionOf, PlaneDistance.
namespace CalcObject {
bool IsOffScreen(engine::Vector2 position, engine::Vector2 marginPixels);   // false without a camera
bool IsOutBounds(engine::Vector2 position);
bool IsOutBounds(const engine::Node& node);   // with the margin of GlobalShotManager
bool IsOutRange(const engine::Node& node, engine::Vector2 point, float range);
float getMaxScreenDistance();   // a length that crosses the whole screen
// Blends toward the direction by frame time × speed.
engine::Rotation VectorToRotationSlerp(const engine::Rotation& rotation, engine::Vector2 target, float speed);
}   // namespace CalcObject

// An object's turn within the plane of the world, from 0 to below 360.
float TurnOf(const engine::Node& node);
void SetTurn(engine::Node& node, float angle);
// Rises from 0 to 1 and falls back, with a period of 2.
float TriangleWave(float x);
// Entities that wait for their birth, or lie in a pool, are far to the right.
bool IsOffBoard(const engine::Node& node);

namespace Utilities {
void Warn(std::string_view message, std::initializer_list<const engine::Node*> objects = {});
}

// Shows a list of sprites in turn. The list must outlive it. `skip` is the number of ticks between two frames.
class BasicAnimation {
public:
    BasicAnimation() = default;
    BasicAnimation(engine::SpriteRenderer* rend, const std::vector<engine::SpritePtr>& frames, int startFrame = 0,
                   bool flickerSkipFrames = false);

    int FrameNum() const { return _frameNum; }
    void SetFrameNum(int frame);   // after the last frame, always goes to 0
    void Animate(int skip);
    bool AnimateOnce(int skip);   // returns true when the last frame has been shown for its time
    void SyncAnimate(int frame);
    void Reset(int startFrame = 0);

private:
    int Count() const { return _frames ? int(_frames->size()) : 0; }
    void Show(int frame);
    void Flicker(bool isNewFrame);

    const std::vector<engine::SpritePtr>* _frames = nullptr;
    engine::Ref<engine::SpriteRenderer> _rend;
    int _frameNum = 0, _previousSkip = 0;
    bool _flickerSkipFrames = false, _flickerToggle = true, _stopNextFrame = false;
    Timer _timer;
};

// Finds what a homing shot or a turret follows, by its tag.
class HomingCalc {
public:
    static engine::Node* findClosestObject(const engine::Node& from, std::string_view tag);
    // Searches again every `interval` ticks. An empty tag leaves the target alone.
    void recalcClosestObject(const engine::Node& from, engine::Ref<engine::Node>& target, int interval,
                             std::string_view tag);
    // Tests a square, not a circle.
    static bool isWithinRadius(const engine::Node& from, const engine::Node* target, float radius);
    static int IntervalOf(int searchesPerSecond) { return 60 / std::max(searchesPerSecond, 1); }

    Timer recalcTimer;
};

}   // namespace game::battle
