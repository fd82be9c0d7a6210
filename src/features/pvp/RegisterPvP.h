#pragma once

namespace game {

void RegisterPvP();

}   // namespace game
