/*
 * Owns the modules and calls them from two subscriptions, one at the start of each frame and one
 * in the Gui pass. Create checks the type through Admit, then Add runs OnCreate and files the
 * module by priority. CallAll guards each call separately and names the module for the error
 * report.
 */
#include "engine/app/Host.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/core/value/TypeName.h"
#include "engine/diagnostics/Gui.h"

#include <algorithm>

namespace engine {
namespace {

constexpr int updateOrder = -300;   // before everything else of the frame

PerRun<Host> host;

}   // namespace

Host& Host::Ins() { return *host; }

Host::Host() {
    _update = Loop::At(Step::Frame).Add(updateOrder, [this] { CallAll(&Module::OnUpdate); });
    _gui = Gui::Hooks().Add([this] { CallAll(&Module::OnGui); });
}

Host::~Host() {
    // The list is ordered by priority, so it is sorted by age here. Resetting one by one fixes the
    // order, which a vector's own destruction doesn't promise.
    std::sort(_modules.begin(), _modules.end(), [](const Entry& a, const Entry& b) { return a.age > b.age; });
    for (Entry& entry : _modules) entry.module.reset();
}

void Host::Stop() { _isStopped = true; }

bool Host::Admit(std::type_index type) {
    if (!Find(type)) return true;
    Log(LogLevel::Error, "there is a module ", type.name(), " already");
    return false;
}

void Host::Add(std::type_index type, std::unique_ptr<Module> module, const std::any& parameter, int priority) {
    // The module isn't in the list yet, so Find doesn't see it during its own OnCreate. Modules
    // created in there are filed first and count as older.
    module->OnCreate(parameter);
    if (priority == 0) priority = _modules.empty() ? -1 : _modules.back().priority - 1;
    const auto isAbove = [](int newPriority, const Entry& entry) { return newPriority > entry.priority; };
    // Equal priorities keep their order of creation: after 5, 3, 3 a new 3 goes last, and a 0 is
    // turned into 2.
    const auto place = std::upper_bound(_modules.begin(), _modules.end(), priority, isAbove);
    _modules.insert(place, {type, priority, ++_created, std::move(module)});
}

Module* Host::Find(std::type_index type) const {
    const auto found =
        std::find_if(_modules.begin(), _modules.end(), [&](const Entry& entry) { return entry.type == type; });
    return found == _modules.end() ? nullptr : found->module.get();
}

void Host::CallAll(void (Module::*hook)()) {
    if (_isStopped) return;
    // Iterates over a copy, since a module may create others.
    _called.clear();
    // The pointers stay valid when the list grows, since only the owning entries move. A module
    // added meanwhile is first called in the next pass.
    for (const Entry& entry : _modules) _called.push_back(entry.module.get());
    for (Module* module : _called)
        CallGuarded([=] { return "the module " + NameOf(typeid(*module)); }, [=] { (module->*hook)(); });
}

}   // namespace engine
