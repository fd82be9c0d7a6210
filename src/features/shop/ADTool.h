#pragma once

#include <functional>
#include <string>

namespace game::ADTool {

// Asks the player whether he wants to watch a video for what `info` describes, and shows it. `onRewarded` is called if
// he has watched it to the end. The caller's window may be gone by then.
void CheckOrShowAdConfirmDialog(std::string info, std::function<void()> onRewarded);

}   // namespace game::ADTool
