/*
 * Drives the battle while it is started and a GameManager exists, and disposes of the manager on
 * destruction.
 */
#include "battle/flow/XGameLauncher.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/flow/GameManager.h"

namespace game::battle {

void XGameLauncher::OnFrame() {
    if (_isStart && GameManager::Ins()) GameManager::Ins()->Tick();
}

void XGameLauncher::OnPhysics() {
    if (_isStart && GameManager::Ins()) GameManager::Ins()->PhysicsTick();
}

void XGameLauncher::OnQuit() {
    // Cleared first, so no later step drives a battle whose tasks are being cancelled.
    _isStart = false;
    if (GameManager::Ins()) CancelTokenManager::Ins().CancelAll();
}

void XGameLauncher::OnDestroyed() { GameManager::OnDispose(); }

}   // namespace game::battle
