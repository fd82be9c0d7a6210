#include "framework/ZaveDedi.h"

#include "engine/app/Host.h"
#include "engine/core/PerRun.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/UIManager.h"

namespace game {
namespace {

struct State {
    engine::IntBus events;
    engine::TextBus namedEvents;
    UIManager* windows = nullptr;
    SceneManager* scenes = nullptr;
    std::string uid, devID, dataVer;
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

void ZaveDedi::CreateModules() {
    engine::Host& host = engine::Host::Ins();
    state->windows = host.Create<UIManager>();
    state->scenes = host.Create<SceneManager>();
}

}   // namespace game
