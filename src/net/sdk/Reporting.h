#pragma once

#include "engine/core/Task.h"

#include <string>
#include <string_view>

// Smaller reports beside the statistics. On a desktop nobody listens: the local kits only tell the statistics file.
namespace game {

// To the social network.
namespace FBSDK {
void LogEvent(std::string_view eventName);
void LogOnce(std::string_view eventName);   // once for each device
void LogPurchase(double price, const std::string& currency, int numItems, int goodId);

// The link that brought the player to the store tells which advertisement it was.
void OnDeferredAppLinkDataFetched(const std::string& url);
}   // namespace FBSDK

// Milestones for the app measurement.
namespace FirebaseSDK {
void LogLevelEnd(const std::string& levelName, bool success);
void LogTutorialComplete();
}   // namespace FirebaseSDK

// The time to the server, measured once a minute.
namespace PSSDK {
engine::Task<> UpdateNTL(std::string host);
}   // namespace PSSDK

}   // namespace game
