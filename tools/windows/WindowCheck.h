#pragma once

#include "engine/ui/UiComponent.h"

#include <string>
#include <vector>

namespace tools {

// What a player would call broken in a window that is on the screen: texts that are cut off, or too small to read, and
// things to tap that lie on each other or outside of the screen. Each fault names the part: "action/btn_use: …".
std::vector<std::string> FindFaults(const engine::UiComponent& window);

}   // namespace tools
