#include "framework/log/Debugger.h"

#include "engine/core/PerRun.h"

namespace game {
namespace {

struct State {
    LogKey Enabled = LogKey::DEFAULT;
};
engine::PerRun<State> state;

}   // namespace

void Debugger::SetEnabledKey(LogKey key) { state->Enabled = key; }
LogKey Debugger::EnabledKey() { return state->Enabled; }

bool Debugger::IsShown(LogKey key) {
    const LogKey enabled = EnabledKey();
    if (enabled == LogKey::NONE) return false;
    return enabled == LogKey::DEFAULT || key == LogKey::DEFAULT || key == enabled;
}

}   // namespace game
