/*
 * Adapts a render scale to the time the GPU needs for a frame. RenderScale::Step does the
 * calculation, and the two controllers feed it: DynamicResolution on each frame, resizing the
 * buffers to match, and DynamicResolutionGL at intervals, without resizing. If a timer frequency
 * is zero, the controller base disables the scale and sets a fixed quality level instead. FPSTool
 * stands apart and draws only the frame rate.
 */
#include "battle/effect/DynamicResolution.h"

#include "engine/app/Graphics.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/diagnostics/Fps.h"
#include "engine/diagnostics/Gui.h"
#include "engine/scene/Scene.h"
#include "engine/text/Format.h"

#include <algorithm>

namespace game::battle {
namespace {

using engine::Graphics;
using engine::LogLevel;
using engine::Screen;

// One scale for each controller class. It lives outside the components, so instances of a class
// share it and it outlasts them.
struct State {
    RenderScale Scale, ScaleGL;
};
engine::PerRun<State> state;

}   // namespace

void RenderScale::Disable() {
    _isEnabled = false;
    ResetScale();
}

void RenderScale::SetTargetFramerate(double target) {
    _desiredFrameRate = target;
    ResetScale();
}

bool RenderScale::Step(double gpuFrameMs) {
    // As shares of the time that a frame may take.
    const double budget = 1000 / _desiredFrameRate;
    // At a target of 60 the budget is 16.67 ms. A frame of 20 ms gives a headroom of -0.2, and the
    // factor drops by 0.2 at once.
    const double headroom = 1 - gpuFrameMs / budget;
    // Zero for the first sample, which has nothing to be compared with.
    const double growth = _gpuFrameTime != 0 ? (gpuFrameMs - _gpuFrameTime) / budget : 0;
    _gpuFrameTime = gpuFrameMs;

    double change = 0;
    if (headroom < 0) {
        change = headroom;
    } else if (growth > headroom) {
        // Still within budget, but another rise like this would exceed it. From 10 to 14 ms the
        // growth is 0.24 and the headroom 0.16, so the factor falls by 0.24 ahead of time.
        change = -growth;
    } else {
        if (growth < 0)
            _scaleRaiseCounter += 10;
        else if (headroom > 0.06 && growth < 0.035)
            _scaleRaiseCounter += 3;
        // A raise needs 36 steps of falling times, or 120 steady ones with over 6% to spare. Steps
        // that are neither leave the counter as it is.
        if (_scaleRaiseCounter < 360) return false;
        // The raise grows with the headroom: 0.00875 at 10% or less, about 0.022 at 30%, and 0.035
        // from 50% on.
        change = 0.035 * (0.25 + 0.75 * (std::clamp(headroom, 0.1, 0.5) - 0.1) / 0.4);
    }
    // Drops clear the counter too, so each raise has to be earned anew after any change.
    _scaleRaiseCounter = 0;
    _scaleFactor = std::clamp(_scaleFactor + float(change), 0.f, 1.f);
    return true;
}

void RenderScaleController::OnFirst() {
    engine::Log(LogLevel::Log, "check support graphicsDeviceType", Graphics::DeviceType());
    if (Graphics::CpuTimerFrequency() == 0 || Graphics::GpuTimerFrequency() == 0) {
        OwnScale().SetUnsupported();
        _currQuality = Graphics::QualityLevel();
        Graphics::SetQualityLevel(1);
        engine::Log(LogLevel::Log, "Not support GPUFrequency SetQuality");
    }
    engine::Log(LogLevel::Log, "Cpu:", Graphics::CpuTimerFrequency(), " GPU:", Graphics::GpuTimerFrequency());
}

void RenderScaleController::OnDestroyed() {
    // A stored level means that OnFirst took the fallback. Otherwise the shared scale goes back to
    // 1, so that the next controller does not start with a reduced one.
    if (_currQuality >= 0)
        Graphics::SetQualityLevel(_currQuality);
    else
        OwnScale().ResetScale();
}

RenderScale& DynamicResolution::Scale() { return state->Scale; }

void DynamicResolution::OnFrame() {
    if (Scale().IsEnabled()) Scale().Step(Graphics::GpuFrameMs());
    // Maps the factor to between half and full size, so 0.8 gives buffers of 0.9. Disabling resets
    // the factor to 1, which brings full size back here on the next frame.
    const float scale = 0.5f + 0.5f * Scale().CurrentScaleFactor();
    if (scale != Graphics::BufferWidthScale()) Graphics::ResizeBuffers(scale, scale);
}

void DynamicResolution::OnGui() {
    const std::string figures = engine::Format(
        "Enabled: {0}\nResolution: {1} x {2}\nScaleFactor: {3:F3}\nGPU: {4:F3} CPU: {5:F3} FPS:{6:F3}",
        Scale().IsEnabled() ? "True" : "False", std::ceil(Graphics::BufferWidthScale() * float(Screen::Width())),
        std::ceil(Graphics::BufferHeightScale() * float(Screen::Height())), Graphics::BufferWidthScale(),
        Graphics::GpuFrameMs(), Graphics::CpuFrameMs(), engine::Fps());
    const engine::Rect area{10, 10, 420, 130};
    engine::Gui::Box(area);
    engine::Gui::Label(area, figures, {.FontSize = 20, .Vertical = engine::Align::Middle});
}

RenderScale& DynamicResolutionGL::Scale() { return state->ScaleGL; }

void DynamicResolutionGL::OnFrame() {
    _sinceSample += engine::Clock::Dt();
    if (_sinceSample < 0.1f) return;
    _sinceSample = 0;
    if (Scale().IsEnabled()) Scale().Step(Graphics::GpuFrameMs());
}

void FPSTool::OnCreated() { engine::Scene::Keep(&Object()); }

void FPSTool::OnGui() {
    if (!IsShow) return;
    const engine::Color opaque{FontColor.R, FontColor.G, FontColor.B, 255};
    engine::Gui::Label({LeftBottomPoint.x, LeftBottomPoint.y, Size.x, Size.y}, std::to_string(engine::Fps()),
                       {.FontSize = float(FontSize), .TextColor = opaque, .Bold = true});
}

}   // namespace game::battle
