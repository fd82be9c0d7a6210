#pragma once

#include "framework/manager/BaseMonoMManager.h"

namespace game {

// The registry of managers that live only as long as the main scene. It starts empty.
class MainGameManager final : public BaseMonoMManager {
public:
    void OnQuit() override {}
};

}   // namespace game
