#pragma once

namespace game {

// Registers the tutorial and the stories, and lets the battle, the search and the pop-up queue start them.
void RegisterGuide();

}   // namespace game
