#pragma once

#include <string>

// Forgives an error line that has already been logged. For tests that can't know beforehand whether it will come; all
// others use ExpectLog.
void ExcuseLog(const std::string& line);
