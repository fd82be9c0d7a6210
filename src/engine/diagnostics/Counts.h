#pragma once

#include <functional>
#include <map>
#include <string>

namespace engine {

// Returns the number of live objects of each kind: tasks, subscriptions, scene objects and so on. Leak tests check that
// the numbers are the same after each of many battles.
std::map<std::string, int> Counts();

// Registers the counter of a kind.
void AddCount(std::string kind, std::function<int()> count);

}   // namespace engine
