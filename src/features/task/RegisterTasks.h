#pragma once

namespace game {

// Daily tasks, the first week and the check-in.
void RegisterTasks();

}   // namespace game
