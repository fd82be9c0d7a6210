#include "engine/diagnostics/Counts.h"

#include "engine/core/event/Subscription.h"
#include "engine/core/task/Task.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {

std::map<std::string, int> Counts() {
    return {{"tasks", Counted<detail::PromiseBase>::Alive()},
            {"objects", Scene::ObjectCount()},
            {"components", Scene::ComponentCount()},
            {"colliders", Physics::ColliderCount()},
            {"tweens", Tween::Count()},
            {"subscriptions", Subscription::Alive()}};   // last, because counting the others may create subscriptions
}

}   // namespace engine
