// Stops the build if a scene, template, animation or behaviour tree is faulty. The faults are in its log.
#include "engine/core/Log.h"
#include "tools/world/WorldCheck.h"

int main() {
    engine::SetLogLevel(engine::LogLevel::Log, false);   // a player builds the game too, and needs only the faults
    return tools::CheckWorldContent().empty() ? 0 : 1;
}
