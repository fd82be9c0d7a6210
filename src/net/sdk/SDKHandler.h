#pragma once

#include "engine/core/task/Task.h"
#include "engine/scene/Component.h"
#include "net/sdk/SdkTypes.h"

#include <string>

namespace game {

// Starts the SDKs in their order, logs the player in, and passes their answers to the game each frame. Its
// object "SDKInitializer" stays for the whole run.
class SDKHandler final : public engine::Component {
public:
    static SDKHandler& Ins();   // created on first use

    void OnCreated() override;
    void OnFrame() override;
    void OnPause() override;
    void OnResume() override;

    // Ends when the player is logged in. After a failure the player is asked to try again.
    engine::Task<> InitZKSDK();

    const std::string& UID() const { return _account.Uid; }
    const std::string& Token() const { return _account.Token; }

private:
    engine::Task<bool> StartKits();
    void StartReporting();
    engine::Task<bool> LogIn();
    void ReportLogin();

    LoginAnswer _account;
    int64_t _resumeTime = 0;   // seconds; 0 before the first return from a pause
};

// The distribution channel, for analytics.
namespace PackageConfig {
constexpr int CID_Android = 1;
int GetCPS_ID();
}   // namespace PackageConfig

}   // namespace game
