#pragma once

// The ladder battle behind the samples of the battle's windows.
namespace tools::SampleBattle {

inline constexpr double SecondsToPlay = 6;   // after StartTurn, until both waves are marching

void Load();
bool Exists();
bool HasBegun();
void StartTurn();   // with a few pirates on both boards
void Leave();

}   // namespace tools::SampleBattle
