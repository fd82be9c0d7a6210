#include "engine/diagnostics/Counts.h"

#include "engine/core/PerRun.h"
#include "engine/core/Subscription.h"
#include "engine/core/Task.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {
namespace {

PerRun<std::map<std::string, std::function<int()>>> kinds([] {
    auto map = std::make_unique<std::map<std::string, std::function<int()>>>();
    map->emplace("tasks", Counted<detail::PromiseBase>::Alive);
    map->emplace("subscriptions", Subscription::Alive);
    map->emplace("objects", Scene::ObjectCount);
    map->emplace("components", Scene::ComponentCount);
    map->emplace("colliders", Physics::ColliderCount);
    map->emplace("tweens", Tween::Count);
    return map;
});

}   // namespace

std::map<std::string, int> Counts() {
    std::map<std::string, int> counts;
    for (const auto& [kind, count] : *kinds) counts.emplace(kind, count());
    return counts;
}

void AddCount(std::string kind, std::function<int()> count) { (*kinds)[std::move(kind)] = std::move(count); }

}   // namespace engine
