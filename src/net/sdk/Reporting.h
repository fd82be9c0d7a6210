#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

// Smaller reports besides the analytics. On a desktop they are only written to the analytics file.
namespace game {

// To the social network.
namespace FBSDK {
void Init();   // may report the link below some frames later
// The link that the desktop reports; empty by default. Tests and scripts set it beforehand.
std::string& InstallLink();

void LogEvent(std::string_view eventName);
void LogOnce(std::string_view eventName);   // once for each device
void LogPurchase(double price, const std::string& currency, int numItems, int goodId);

// The link that brought the player to the store identifies the advertisement.
void OnDeferredAppLinkDataFetched(const std::string& url);
}   // namespace FBSDK

// Milestones for the app measurement.
namespace FirebaseSDK {
void LogLevelEnd(const std::string& levelName, bool success);
void LogTutorialComplete();
}   // namespace FirebaseSDK

// How fast the game is for its players: the time to the server, measured once a minute, and the scenes.
namespace PSSDK {
engine::Task<> UpdateNTL(std::string host);
void OnLoadScene(const std::string& sceneName);
void OnSceneFin();

// On a desktop the measurements go to performance.jsonl in the shared folder. Before Init they are only logged.
void Init();
void SetUserId(const std::string& openId);

// Nothing in the game calls these yet.
void OnLoadSceneCompleted();
// Passes the host's first address to `action`, on the main thread. A failed look-up is logged instead.
engine::Task<> GetIp(std::string host, engine::Callback<void(const std::string& ip)> action);
}   // namespace PSSDK

// Stands in a scene and marks its begin and its end there.
class PerfSceneMarker : public engine::Component {
public:
    std::string SceneName;

    void OnCreated() override { PSSDK::OnLoadScene(SceneName); }
    void OnDestroyed() override { PSSDK::OnSceneFin(); }
};
AUTHORED(PerfSceneMarker, SceneName)

}   // namespace game
