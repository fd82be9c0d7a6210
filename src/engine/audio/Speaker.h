#pragma once

#include "engine/audio/Mixer.h"

#include <SDL2/SDL_audio.h>

namespace engine {

// Sends a mixer's output to the sound device.
class Speaker {
public:
    Speaker();   // throws std::runtime_error if there is no sound device
    ~Speaker();
    Speaker(const Speaker&) = delete;
    Speaker& operator=(const Speaker&) = delete;

    void Pause(bool paused);

    Mixer& Input() { return _mixer; }

private:
    Mixer _mixer;
    SDL_AudioDeviceID _device = 0;
};

}   // namespace engine
