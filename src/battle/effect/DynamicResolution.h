#pragma once

#include "engine/draw/Color.h"
#include "engine/math/Vector.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

// Components that watch the frame rate. No scene has them at present: our engine draws without a graphics chip and
// times no frames, so the two controllers could only take their fallback.
namespace game::battle {

// Works out a render scale from the GPU's frame times. It falls at once when frames are too slow, and rises slowly.
class RenderScale {
public:
    void Enable() { _isEnabled = _isSupported; }
    void Disable();
    bool IsEnabled() const { return _isEnabled; }
    bool IsSupportedOnPlatform() const { return _isSupported; }
    void SetUnsupported() { _isEnabled = _isSupported = false; }

    double GetTargetFramerate() const { return _desiredFrameRate; }
    void SetTargetFramerate(double target);

    float CurrentScaleFactor() const { return _scaleFactor; }   // 0 to 1
    void ResetScale() { _scaleFactor = 1; }
    // Takes the time of the latest frame. Returns true if the factor has been set again.
    bool Step(double gpuFrameMs);

private:
    double _desiredFrameRate = 60;
    double _gpuFrameTime = 0;
    float _scaleFactor = 1;
    int _scaleRaiseCounter = 0;
    bool _isEnabled = false, _isSupported = true;
};

// Base of both controllers. Without frame timings they lower the quality level for as long as they exist.
class RenderScaleController : public engine::Component {
public:
    void OnFirst() override;
    void OnDestroyed() override;

protected:
    virtual RenderScale& OwnScale() const = 0;

private:
    int _currQuality = -1;   // to be restored
};

// Resizes the render buffers every frame, and shows its figures. It never changes the screen's resolution.
class DynamicResolution : public RenderScaleController {
public:
    static RenderScale& Scale();

    void OnFrame() override;
    void OnGui() override;

private:
    RenderScale& OwnScale() const override { return Scale(); }
};

// Only measures, ten times a second.
class DynamicResolutionGL : public RenderScaleController {
public:
    static RenderScale& Scale();

    void OnFrame() override;

private:
    RenderScale& OwnScale() const override { return Scale(); }

    float _sinceSample = 0;
};

// Shows the frames per second, in every scene from its own on.
class FPSTool : public engine::Component {
public:
    bool IsShow = true;
    int FontSize = 40;
    engine::Color FontColor;
    engine::Vector2 LeftBottomPoint, Size{200, 60};   // pixels

    void OnCreated() override;
    void OnGui() override;
};
AUTHORED(FPSTool, IsShow, FontSize, FontColor, LeftBottomPoint, Size)

}   // namespace game::battle
