/*
 * Keeps a create and a dispose function for each registered manager in a table indexed by place in
 * ManagerPriorities, and walks it in that order for both.
 */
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
    for (size_t place = 0; place < kinds->InOrder.size(); ++place) {
        if (!kinds->InOrder[place].Create) continue;
        IManager& manager = kinds->InOrder[place].Create();
        // Set first, because AddManager places it by this value: PlayerManager, listed sixth, gets
        // 4.
        manager.Priority = ManagerPriorities[place].Value;
        AddManager(manager);
    }
}

void GameModuleManager::OnDestroyed() {
    for (const Kind& kind : kinds->InOrder)
        if (kind.Dispose) kind.Dispose();
}

}   // namespace game
