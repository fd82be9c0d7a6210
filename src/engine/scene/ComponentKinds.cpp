#include "engine/scene/ComponentKinds.h"

#include "engine/core/PerRun.h"
#include "engine/core/collection/OrderedMap.h"

namespace engine {
namespace {

struct Known {
    OrderedMap<std::string, const ComponentKind*> kinds;
    Registry operations;
};
PerRun<Known> known;

}   // namespace

void ComponentKinds::Add(const ComponentKind& kind) { known->kinds.Set(std::string(kind.Name), &kind); }

const ComponentKind* ComponentKinds::Find(std::string_view name) {
    const ComponentKind* const* found = known->kinds.Find(name);
    return found ? *found : nullptr;
}

Registry& ComponentKinds::Operations() { return known->operations; }

void ComponentKinds::Call(Component& component, std::string_view operation, const Args& arguments) {
    if (known->operations.HasOperation(component, operation)) known->operations.Call(component, operation, arguments);
}

}   // namespace engine
