#include "engine/core/PerRun.h"

#include <vector>

namespace engine {
namespace {

std::vector<std::function<void()>>& Destroyers() {
    static auto* list = new std::vector<std::function<void()>>;
    return *list;
}

}   // namespace

void detail::AtRunEnd(std::function<void()> destroy) { Destroyers().push_back(std::move(destroy)); }

void EndRun() {
    // One by one, since a destructor may still use an older object or even create a new one.
    while (!Destroyers().empty()) {
        const std::function<void()> destroy = std::move(Destroyers().back());
        Destroyers().pop_back();
        destroy();
    }
    ++detail::currentRun;
}

}   // namespace engine
