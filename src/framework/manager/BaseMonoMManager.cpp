#include "framework/manager/BaseMonoMManager.h"

#include "engine/core/Errors.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/BaseScene.h"

#include <algorithm>

namespace game {

void BaseMonoMManager::AddManager(IManager& manager) {
    if (std::find(_mgrList.begin(), _mgrList.end(), &manager) != _mgrList.end()) return;
    const auto runsEarlier = [](int priority, const IManager* other) { return priority < other->Priority; };
    _mgrList.insert(std::upper_bound(_mgrList.begin(), _mgrList.end(), manager.Priority, runsEarlier), &manager);
}

void BaseMonoMManager::Init() {
    using namespace ZKLiteEventConfig;
    engine::TextBus& events = ZaveDedi::StrEventMgr();
    Keep(events.Add(Scene::EnterScene, [this](const engine::Args& args) {
        CallAll(&IManager::EnterScene, engine::Arg<BaseScene*>(args, 0));
    }));
    Keep(events.Add(Scene::ExitScene, [this](const engine::Args& args) {
        CallAll(&IManager::ExitScene, engine::Arg<BaseScene*>(args, 0));
    }));
    Keep(events.Add(Time::DailyChange, [this](const engine::Args&) { CallAll(&IManager::OnDailyChange); }));

    CreateManager();
    for (IManager* manager : _mgrList) manager->Init();
}

template <class... Parameters, class... Values>
void BaseMonoMManager::CallAll(void (IManager::*hook)(Parameters...), Values... values) {
    for (IManager* manager : _mgrList) engine::CallGuarded(manager->Name.c_str(), [&] { (manager->*hook)(values...); });
}

void BaseMonoMManager::OnFrame() {
    if (_isStart) CallAll(&IManager::OnFrame);
}
void BaseMonoMManager::OnPhysics() {
    if (_isStart) CallAll(&IManager::OnPhysics);
}
void BaseMonoMManager::OnFocus(bool hasFocus) {
    if (_isStart) CallAll(&IManager::OnFocus, hasFocus);
}
void BaseMonoMManager::OnQuit() {
    if (_isStart) CallAll(&IManager::OnQuit);
}

}   // namespace game
