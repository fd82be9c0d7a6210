#pragma once

namespace engine {

// Inside a catch block: logs the error that was caught, with the place where it came up. Cancellation is no error.
void LogCurrentError(const char* place);

}   // namespace engine
