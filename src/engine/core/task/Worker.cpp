#include "engine/core/task/Worker.h"

#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/WorkerQueue.h"

namespace engine::detail {
namespace {

// Two, since one may wait for the network for many seconds.
PerRun<WorkerQueue> workers([] { return std::make_unique<WorkerQueue>(2); });

}   // namespace

void AddJob(Callback<void()> job) { workers->Add(std::move(job)); }

}   // namespace engine::detail
