#pragma once

namespace game {

// Registers the windows of the stand-in SDKs.
void RegisterSdk();

}   // namespace game
