#pragma once

namespace game {

// Managers and windows that all features share.
void RegisterUiCommon();

}   // namespace game
