#pragma once

#include "engine/app/Host.h"
#include "engine/core/collection/TypeList.h"
#include "net/ServiceBase.h"

namespace game {

// Holds one of each service:
//
//     const int area = co_await ServiceManager::Ins().GetService<ChessService>()->GetArea();
class ServiceManager : public engine::Module {
public:
    // The start-up creates it.
    static ServiceManager& Ins() { return *engine::Host::Ins().Get<ServiceManager>(); }

    // A second one of the same class is dropped.
    template <class T>
    void CreateService() {
        if (T* added = _services.Add<T>()) _order.push_back(added);
    }

    // The service of exactly this class, else the first that derives from it, else null.
    template <class T>
    T* GetService() const {
        return _services.Get<T>();
    }

    void OnUpdate() override {
        // By index, since a service may create another.
        for (size_t i = 0; i < _order.size(); ++i) _order[i]->OnUpdate();
    }

    // Nothing in the game calls these yet.
    void StartAll() {
        for (ServiceBase* service : _services.All()) service->Start();
    }
    void StopAll() {
        for (ServiceBase* service : _services.All()) service->Stop();
    }

private:
    engine::TypeList<ServiceBase> _services;
    std::vector<ServiceBase*> _order;
};

}   // namespace game
