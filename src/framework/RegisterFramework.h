#pragma once

namespace game {

// The managers and windows of the framework itself.
void RegisterFramework();

}   // namespace game
