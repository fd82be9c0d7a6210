#include "engine/core/PerRun.h"

#include "engine/core/Callback.h"

#include <vector>

namespace engine {
namespace {

std::vector<Callback<void()>>& Destroyers() {
    static auto* list = new std::vector<Callback<void()>>;
    return *list;
}

}   // namespace

void detail::AtRunEnd(Callback<void()> destroy) { Destroyers().push_back(std::move(destroy)); }

void EndRun() {
    // One by one, since a destructor may still use an older object or even create a new one.
    while (!Destroyers().empty()) {
        const Callback<void()> destroy = std::move(Destroyers().back());
        Destroyers().pop_back();
        destroy();
    }
    ++detail::currentRun;
}

}   // namespace engine
