#include "framework/manager/GameModuleManager.h"

#include "engine/core/PerRun.h"

#include <array>

namespace game {

struct ManagerKinds {
    std::array<GameModuleManager::Kind, std::size(ManagerPriorities)>
        InOrder;   // in order of creation; null: not registered yet
};

namespace {
engine::PerRun<ManagerKinds> kinds;
}

void GameModuleManager::Register(int place, Kind kind) { kinds->InOrder[size_t(place)] = kind; }

void GameModuleManager::CreateManager() {
    for (const Kind& kind : kinds->InOrder)
        if (kind.Create) AddManager(kind.Create());
}

void GameModuleManager::OnDestroyed() {
    for (const Kind& kind : kinds->InOrder)
        if (kind.Dispose) kind.Dispose();
}

}   // namespace game
