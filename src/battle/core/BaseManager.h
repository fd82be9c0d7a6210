#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Life.h"

#include <string_view>

namespace game::battle {

// A service that lives for one battle scene. GameManager owns them and calls their hooks by descending priority.
// Tasks started with Spawn(*this, …) and subscriptions given to Keep end before Dispose.
class BaseManager : public engine::Life {
public:
    BaseManager(XManagerPriority priority, std::string_view name) : Priority(int(priority)), Name(name) {}
    virtual ~BaseManager() = default;

    virtual void InitBattle() {}
    virtual void EnterBattle() {}
    virtual void ExitBattle() {}   // may come twice
    virtual void PauseBattle() {}
    virtual void UnPauseBattle() {}
    virtual void Tick() {}   // every frame
    virtual void PhysicsTick() {}
    // The scene is going. The entities are gone already, and the scene's objects may be.
    virtual void Dispose() {}

    const int Priority;
    const std::string_view Name;
};

// A battle manager that is reached as T::Ins(), which is null outside the battle scene. GameManager makes it with the
// default constructor:
//
//     class EffectManager final : public SharedManager<EffectManager> {
//     public:
//         EffectManager() : SharedManager(XManagerPriority::EffectManager, "EffectManager") {}
template <class T>
class SharedManager : public BaseManager {
public:
    static T* Ins() { return static_cast<T*>(_ins); }

protected:
    SharedManager(XManagerPriority priority, std::string_view name) : BaseManager(priority, name) { _ins = this; }
    ~SharedManager() override {
        if (_ins == this) _ins = nullptr;
    }

private:
    static inline SharedManager* _ins = nullptr;
};

}   // namespace game::battle
