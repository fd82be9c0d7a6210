#pragma once

namespace engine {

// From now on SIGINT, SIGTERM and SIGHUP quit the program the normal way, after the current frame. If it hangs, it is
// killed ten seconds later.
void CatchQuitSignals();

bool IsQuitSignalled();

}   // namespace engine
