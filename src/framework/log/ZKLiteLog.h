#pragma once

namespace game {

// The switch of the log, which everybody writes with engine::Log.
struct ZKLiteLog {
    // Off: only errors are written. The start-up sets it as the build wants it; until then everything is.
    static void SetIsShowLog(bool isShown);
};

}   // namespace game
