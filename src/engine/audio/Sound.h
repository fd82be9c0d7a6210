#pragma once

#include "engine/audio/Score.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

namespace engine {

// A sound as an asset. Its length is known at once; its samples are rendered when it is first played.
class Sound {
public:
    using Samples = std::shared_ptr<const std::vector<int16_t>>;

    explicit Sound(Score score) : _score(std::move(score)) {}

    double Length() const { return _score.Length; }   // seconds
    float Vary() const { return _score.Vary; }        // semitones by which repeats may differ

    // Returns null before Render.
    Samples Rendered() const;
    // Takes a while. Any thread.
    Samples Render() const;

private:
    Score _score;
    mutable std::mutex _mutex;
    mutable Samples _samples;
};

}   // namespace engine
