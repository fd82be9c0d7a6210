#pragma once

#include <functional>
#include <map>
#include <string>

namespace engine {

// How many things of each kind are alive: tasks, subscriptions, scene objects and so on. What has ended must be gone:
// the numbers are the same after each of many battles.
std::map<std::string, int> Counts();

// Whoever owns a kind says how many there are.
void AddCount(std::string kind, std::function<int()> count);

}   // namespace engine
