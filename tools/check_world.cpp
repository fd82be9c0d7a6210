// Stops the build if a scene, template, animation or behaviour tree is faulty, and lists the faults.
#include "tools/world/WorldCheck.h"

#include <fmt/core.h>

int main() {
    const std::vector<std::string> faults = tools::CheckWorldContent();
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
    return faults.empty() ? 0 : 1;
}
