#pragma once

#include <functional>
#include <string>

namespace game::ADTool {

// Shows a video, or a tip if there is none. `onRewarded` is called if the player has watched it to the end. The
// caller's window may be gone by then.
void ShowRewardedVideo(std::function<void()> onRewarded);

// The same, after the player has agreed to watch one for what `info` describes.
void CheckOrShowAdConfirmDialog(std::string info, std::function<void()> onRewarded);

}   // namespace game::ADTool
