// Stops the build if a scene, template, animation or behaviour tree is faulty. The faults are in its log.
#include "tools/world/WorldCheck.h"

int main() { return tools::CheckWorldContent().empty() ? 0 : 1; }
