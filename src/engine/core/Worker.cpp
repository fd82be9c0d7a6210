/*
 * Spreads jobs over two queues of the run in strict alternation, without looking at how busy
 * either of them is.
 */
#include "engine/core/Worker.h"

#include "engine/core/PerRun.h"
#include "engine/core/WorkerQueue.h"

#include <array>

namespace engine::detail {
namespace {

struct Workers {
    std::array<WorkerQueue, 2> queues;
    size_t next = 0;
};
PerRun<Workers> workers;

}   // namespace

void AddJob(std::function<void()> job) {
    workers->queues[workers->next++ % workers->queues.size()].Add(std::move(job));
}

}   // namespace engine::detail
