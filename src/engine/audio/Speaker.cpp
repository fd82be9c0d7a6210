/*
 * Opens the default sound device for 16-bit mono and lets SDL fetch each buffer from the mixer on
 * its audio thread. The device lives as long as the speaker.
 */
#include "engine/audio/Speaker.h"

#include "engine/audio/Synth.h"

#include <SDL2/SDL.h>

#include <stdexcept>

namespace engine {
namespace {

// SDL counts in bytes: a buffer of 1024 samples, about 23 ms, arrives as 2048.
void Fill(void* mixer, uint8_t* bytes, int count) {
    static_cast<Mixer*>(mixer)->Fill({reinterpret_cast<int16_t*>(bytes), size_t(count) / sizeof(int16_t)});
}

}   // namespace

Speaker::Speaker() {
    SDL_AudioSpec wanted{};
    wanted.freq = SampleRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 1024;
    wanted.callback = Fill;
    wanted.userdata = &_mixer;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (_device == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        throw std::runtime_error(SDL_GetError());
    }
    // SDL opens a device paused, so it has to be started.
    Pause(false);
}

Speaker::~Speaker() {
    // Closing comes first: it ends the callbacks, which use _mixer, before the members are
    // destroyed.
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Speaker::Pause(bool paused) { SDL_PauseAudioDevice(_device, paused); }

}   // namespace engine
