#pragma once

namespace game {

// Switches engine::Log on and off.
struct ZKLiteLog {
    // Off: only errors are written. The start-up sets it as the build wants it; until then everything is.
    static void SetIsShowLog(bool isShown);
};

}   // namespace game
