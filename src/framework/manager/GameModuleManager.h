#pragma once

#include "framework/manager/BaseManager.h"
#include "framework/manager/BaseMonoMManager.h"
#include "framework/manager/ManagerPriority.h"

namespace game {

// The registry of all managers that live for the whole run. The start-up creates it once the player's data is there.
class GameModuleManager final : public BaseMonoMManager {
public:
    // Features register their managers first; ManagerPriority.h orders them.
    template <class T>
    static void Register() {
        constexpr int place = FindManager(engine::NameOf<T>());
        static_assert(place >= 0, "the manager needs a line in ManagerPriority.h");
        Register(place, {[]() -> IManager& { return T::CreateInstance(); }, &T::Dispose});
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
