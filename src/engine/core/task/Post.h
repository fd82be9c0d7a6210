#pragma once

#include "engine/core/Callback.h"

namespace engine {

// Any thread: runs the function on the main thread, with the deliveries of the next frame, in the order of posting.
void Post(Callback<void()> function);
// Runs what has been posted so far. The loop calls it once a frame.
void RunPosted();

// Exists while the game waits for something outside of it, such as a request or a worker's job. Meanwhile a headless
// run keeps to real time. Thread-safe.
class OutsideWork {
public:
    OutsideWork();
    OutsideWork(const OutsideWork&);
    OutsideWork& operator=(const OutsideWork&) = default;
    ~OutsideWork();

    static bool IsAnyOpen();
};

}   // namespace engine
