#pragma once

#include "engine/audio/Mixer.h"

#include <SDL2/SDL_audio.h>

namespace engine {

// Lets the player hear a mixer.
class Speaker {
public:
    Speaker();   // throws std::runtime_error when there is none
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
