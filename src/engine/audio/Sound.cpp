/*
 * Renders a score on the first request and keeps the samples, shared and behind a lock, for later
 * ones.
 */
#include "engine/audio/Sound.h"

#include "engine/audio/Synth.h"

namespace engine {

Sound::Samples Sound::Rendered() const {
    std::lock_guard lock(_mutex);
    return _samples;
}

Sound::Samples Sound::Render() const {
    if (Samples ready = Rendered()) return ready;
    // No lock is held during this slow step, so Rendered can answer meanwhile.
    auto samples = std::make_shared<const std::vector<int16_t>>(engine::Render(_score));
    std::lock_guard lock(_mutex);
    return _samples = std::move(samples);
}

}   // namespace engine
