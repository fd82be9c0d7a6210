#pragma once

#include <string_view>

namespace engine {

// The graphics settings and timings that a phone would offer. We draw without a GPU, so the quality level is only
// stored, nothing is timed, and the buffers keep their size.
class Graphics {
public:
    static int QualityLevel();
    static void SetQualityLevel(int level);

    static constexpr std::string_view DeviceType() { return "none"; }

    // Ticks per second of the timers behind the frame timings; 0 if there are none.
    static constexpr double CpuTimerFrequency() { return 0; }
    static constexpr double GpuTimerFrequency() { return 0; }
    // How long the latest frame took.
    static constexpr double CpuFrameMs() { return 0; }
    static constexpr double GpuFrameMs() { return 0; }

    static void ResizeBuffers(float /*widthScale*/, float /*heightScale*/) {}
    static constexpr float BufferWidthScale() { return 1; }
    static constexpr float BufferHeightScale() { return 1; }
};

}   // namespace engine
