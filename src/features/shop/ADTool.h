#pragma once

#include "engine/core/Callback.h"

#include <memory>
#include <string>

namespace game {

class IIsRewardedVideo;

// The player's choice when he is offered a video.
enum class EAdConfirmType { WatchAd, Cancel, BuyCard };

// Shows all rewarded videos. A player with the ad-free card gets the reward at once, inside the call.
namespace ADTool {

// Offers a video for what `info` describes, and shows it, or a tip if there is none. `onRewarded` is called if the
// player has watched it to the end; the caller's window may be gone by then. With an `adTypeId`, a video that was
// really watched is reported to the analytics as "ad_play_success".
void CheckOrShowAdConfirmDialog(std::string info, engine::Callback<void()> onRewarded, int adTypeId = 0);

// For callers that need all of the video's events, or the player's choice.
void CheckOrShowAdConfirmDialog(std::string info, std::shared_ptr<IIsRewardedVideo> listener,
                                engine::Callback<void(EAdConfirmType)> callback = {});

}   // namespace ADTool

}   // namespace game
