#pragma once

#include <string>

// An error line that a test provokes on purpose. Every other line of level Error or above fails the test, and so does
// an expected one that never comes.
void ExpectLog(std::string part);
