#pragma once

#include "framework/manager/BaseManager.h"
#include "framework/manager/BaseMonoMManager.h"

namespace game {

// The registry of all managers that live for the whole run. The start-up creates it once the player's data is there.
class GameModuleManager final : public BaseMonoMManager {
public:
    // Features register their managers first; ManagerPriority.h orders them.
    template <class T>
    static void Register() {
        static_assert(FindManager(engine::NameOf<T>()) >= 0, "the manager needs a line in ManagerPriority.h");
        Register(FindManager(engine::NameOf<T>()), {[]() -> IManager& { return T::CreateInstance(); }, &T::Dispose});
    }

    void OnDestroyed() override;

private:
    struct Kind {
        IManager& (*Create)() = nullptr;
        void (*Dispose)() = nullptr;
    };
    friend struct ManagerKinds;

    static void Register(int place, Kind kind);
    void CreateManager() override;
};

}   // namespace game
