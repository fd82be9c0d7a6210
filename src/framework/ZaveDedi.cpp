#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"

#include "engine/app/Device.h"
#include "engine/app/Host.h"
#include "engine/core/PerRun.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/UIManager.h"

namespace game {
namespace {

constexpr int reloadData = 1002;   // log in again, and take the server's copy of the player's data

struct State {
    engine::IntBus events;
    engine::TextBus namedEvents;
    UIManager* windows = nullptr;
    SceneManager* scenes = nullptr;
    std::string uid, devID, dataVer, os = engine::Device::Platform();
    std::optional<int> exitRequest;
};
engine::PerRun<State> state;

}   // namespace

UIManager& ZaveDedi::UIMgr() { return *state->windows; }
SceneManager& ZaveDedi::SceneMgr() { return *state->scenes; }
engine::IntBus& ZaveDedi::EventMgr() { return state->events; }
engine::TextBus& ZaveDedi::StrEventMgr() { return state->namedEvents; }

const std::string& ZaveDedi::UID() { return state->uid; }
void ZaveDedi::SetUID(std::string uid) { state->uid = std::move(uid); }
const std::string& ZaveDedi::DevID() { return state->devID; }
void ZaveDedi::SetDevID(std::string id) { state->devID = std::move(id); }
const std::string& ZaveDedi::DataVer() { return state->dataVer; }
void ZaveDedi::SetDataVer(std::string version) { state->dataVer = std::move(version); }

const std::string& ZaveDedi::OS() { return state->os; }
void ZaveDedi::SetOS(std::string tag) { state->os = std::move(tag); }

void ZaveDedi::ExitApp(int errorCode) {
    // Saved at once, because the player may close the game before reading the message.
    if (errorCode == reloadData) {
        engine::DevicePreferences().Set(PlayerPrefsDefine::GAME_SETTING_LOAD_SERVER, "true");
        engine::SavePreferences();
    }
    state->exitRequest = errorCode;
    EventMgr().Send(ExitApplication::MsgID, ExitAppEvent{errorCode});
}

std::optional<int> ZaveDedi::ExitRequest() { return state->exitRequest; }

void ZaveDedi::CreateModules() {
    engine::Host& host = engine::Host::Ins();
    state->windows = host.Create<UIManager>();
    state->scenes = host.Create<SceneManager>();
}

}   // namespace game
