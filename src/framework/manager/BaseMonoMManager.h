#pragma once

#include "engine/core/event/Subscription.h"
#include "engine/scene/Component.h"
#include "framework/manager/IManager.h"

#include <vector>

namespace game {

// Calls the hooks of its managers by priority, the smallest first. An exception in one is logged, and the others are
// still called.
class BaseMonoMManager : public engine::Component {
public:
    static constexpr int Order = -200;   // after the modules, before everything else of the scene

    // Creates and initialises the managers. From then on scenes and new days reach them; an error reaches the caller.
    void Init();
    // From now on they are called each frame.
    void StartGame() { _isStart = true; }

    // Inserts it behind those of the same priority. One that is in the list already is ignored.
    void AddManager(IManager& manager);

    void OnFrame() override;
    void OnPhysics() override;
    void OnFocus(bool hasFocus) override;
    void OnQuit() override;

    // Nothing in the game calls these yet.
    template <class T>
    T* GetManager() const {
        for (IManager* manager : _mgrList)
            if (T* found = dynamic_cast<T*>(manager)) return found;
        return nullptr;
    }
    // Removes the last manager of this type without telling it. Returns false if there is none. Don't call it from a
    // manager's hook.
    template <class T>
    bool RemoveManager() {
        for (auto place = _mgrList.end(); place != _mgrList.begin();) {
            if (!dynamic_cast<T*>(*--place)) continue;
            _mgrList.erase(place);
            return true;
        }
        return false;
    }

protected:
    virtual void CreateManager() {}

private:
    template <class... Parameters, class... Values>
    void CallAll(void (IManager::*hook)(Parameters...), Values... values);

    std::vector<IManager*> _mgrList;   // each belongs to its own class
    bool _isStart = false;
};

}   // namespace game
