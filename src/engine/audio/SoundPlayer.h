#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>

namespace engine {

// Plays sounds for a scene object, on request. It stops when its object is hidden.
class SoundPlayer : public Component {
public:
    // The initial settings.
    std::string Clip;
    bool Loop = false, Mute = false;
    float Volume = 1;

    AudioSource Source;

    void OnCreated() override;
    void OnDisabled() override { Source.Stop(); }
};
AUTHORED(SoundPlayer, Clip, Loop, Mute, Volume)

}   // namespace engine
