/*
 * Hands out one shared Service object by reference, kept per run.
 */
#include "data/analytics/Analytics.h"

#include "engine/core/PerRun.h"

namespace game {

Analytics::Service& Analytics::Connected() {
    static engine::PerRun<Service> service;
    return *service;
}

}   // namespace game
