#pragma once

#include "engine/audio/Sound.h"

#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

namespace engine {

// Mixes the sounds that are playing. Thread-safe, since the sound device has a thread of its own.
class Mixer {
public:
    struct Voice {
        float Volume = 1;
        float Pitch = 1;   // speed: 2 is an octave higher and half as long
        bool IsPaused = false;
        bool Loops = false;
    };

    // Returns an id for the two calls below, which do nothing once the sound is over.
    uint32_t Play(Sound::Samples samples, const Voice& voice, double fromSecond = 0);
    void Change(uint32_t number, const Voice& voice);
    void Stop(uint32_t number, float fadeSeconds = 0);

    // The next samples of all sounds together.
    void Fill(std::span<int16_t> output);

private:
    struct Playing {
        uint32_t number;
        Sound::Samples samples;
        Voice voice;
        bool isEnding = false;
        float fall = 0;     // of the volume with each sample, while it fades out
        double at = 0;      // in samples
        float volume = 0;   // follows the voice's volume gradually, to avoid clicks
    };

    Playing* Find(uint32_t number);
    static bool AddTo(std::span<float> sum, Playing& playing);   // false when it is over

    std::mutex _mutex;
    std::vector<Playing> _playing;
    std::vector<float> _sum;
    uint32_t _lastNumber = 0;
};

}   // namespace engine
