#pragma once

namespace game {

// The crew and how heroes join it.
void RegisterHero();

}   // namespace game
