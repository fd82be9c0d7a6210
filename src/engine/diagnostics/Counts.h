#pragma once

#include <map>
#include <string>

namespace engine {

// Returns the number of live objects of each kind: tasks, subscriptions, scene objects and so on. Leak tests check that
// the numbers are the same after each of many battles.
std::map<std::string, int> Counts();

}   // namespace engine
