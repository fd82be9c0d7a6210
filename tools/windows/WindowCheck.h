#pragma once

#include "engine/ui/UiComponent.h"

#include <map>
#include <string>
#include <vector>

namespace tools {

// Finds visible faults in a shown window: texts that are cut off or too small to read, and tappable parts that overlap,
// hang out of their panel or are off the screen. Each fault names the part: "action/btn_use: …".
std::vector<std::string> FindFaults(const engine::UiComponent& window);

// The texts that are shown, by the path of their part. Names of players are left out.
std::map<std::string, std::string> ShownTexts(const engine::UiComponent& window);

}   // namespace tools
