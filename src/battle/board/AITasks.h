#pragma once

namespace game::battle {

// Registers the actions and conditions that the trees in content/trees are built from.
void RegisterAITasks();

}   // namespace game::battle
