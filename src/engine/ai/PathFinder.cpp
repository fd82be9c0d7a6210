/*
 * Answers a request from a task that waits for a frame first, so the callback doesn't run inside
 * the call to Path.
 */
#include "engine/ai/PathFinder.h"

#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"

namespace engine {
namespace {

Task<> Answer(FoundPath path, Callback<void(const FoundPath&)> done) {
    co_await NextFrame();
    if (done) done(path);
}

}   // namespace

void PathFinder::Path(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> done) {
    _request.Renew();
    Spawn(_request, Answer({{from, to}}, std::move(done)));
}

}   // namespace engine
