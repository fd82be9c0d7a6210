#pragma once

namespace engine {

// Call inside a catch block: logs the caught exception and where it occurred. Cancellation is not logged.
void LogCurrentError(const char* place);

}   // namespace engine
