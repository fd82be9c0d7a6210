#pragma once

#include "engine/core/event/Subscription.h"

#include <any>
#include <memory>
#include <typeindex>
#include <vector>

namespace engine {

// A part of the game that lives for the whole run and is called once a frame.
class Module {
public:
    virtual ~Module() = default;

    virtual void OnCreate(const std::any& /*parameter*/) {}   // inside Host::Create
    virtual void OnUpdate() {}
    virtual void OnGui() {}   // the immediate-mode pass
};

// Creates the modules and calls them each frame, from the highest priority to the lowest.
class Host {
public:
    static Host& Ins();
    Host();
    ~Host();   // destroys the newest module first

    // One of each type: a second one is refused with an error line and returns null. Priority 0 means below all so far.
    template <class T>
    T* Create(const std::any& parameter = {}, int priority = 0) {
        if (!Admit(typeid(T))) return nullptr;
        auto module = std::make_unique<T>();
        T* created = module.get();
        Add(typeid(T), std::move(module), parameter, priority);
        return created;
    }

    // Returns null before its creation.
    template <class T>
    T* Get() const {
        return static_cast<T*>(Find(typeid(T)));
    }

    // Ends all calls of the modules.
    void Stop();

private:
    struct Entry {
        std::type_index type;
        int priority;
        int age;
        std::unique_ptr<Module> module;
    };

    bool Admit(std::type_index type);
    void Add(std::type_index type, std::unique_ptr<Module> module, const std::any& parameter, int priority);
    Module* Find(std::type_index type) const;
    void CallAll(void (Module::*hook)());

    std::vector<Entry> _modules;    // highest priority first
    std::vector<Module*> _called;   // in the current iteration
    int _created = 0;
    bool _isStopped = false;
    Subscription _update, _gui;
};

}   // namespace engine
