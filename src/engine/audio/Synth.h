#pragma once

#include "engine/audio/Score.h"

#include <cstdint>
#include <vector>

namespace engine {

constexpr int SampleRate = 44100;

// Plays a score into memory: one channel, SampleRate values a second. Any thread.
std::vector<int16_t> Render(const Score& score);

}   // namespace engine
