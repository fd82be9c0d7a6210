#pragma once

#include "engine/core/value/Value.h"

// The windows that together make the city's Battle tab.
namespace game::CombatTab {

// `args` go to the main-level window.
void Show(engine::Args args = {});
void Hide();

}   // namespace game::CombatTab
