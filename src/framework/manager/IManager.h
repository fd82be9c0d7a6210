#pragma once

#include <string>

namespace game {

class BaseScene;

// The callbacks of a manager. Override only what you need.
class IManager {
public:
    virtual ~IManager() = default;

    int Priority = 0;   // smaller runs earlier
    std::string Name;

    virtual void Init() {}      // once, when all managers exist
    virtual void OnFrame() {}   // each frame
    virtual void OnPhysics() {}
    virtual void EnterScene(BaseScene* /*scene*/) {}   // after a scene was entered
    virtual void ExitScene(BaseScene* /*scene*/) {}    // before the current one is left
    virtual void OnFocus(bool /*hasFocus*/) {}
    virtual void OnQuit() {}
    virtual void OnDailyChange() {}   // a new UTC day began on the server's clock
};

}   // namespace game
