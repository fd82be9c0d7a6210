#include "app/Features.h"

#include "framework/RegisterFramework.h"

namespace game {

void RegisterFeatures() { RegisterFramework(); }

}   // namespace game
