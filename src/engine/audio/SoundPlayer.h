#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>

namespace engine {

// Lets a scene object sound. It plays when it is told to, and falls silent when its object is hidden.
class SoundPlayer : public Component {
public:
    // What it starts with.
    std::string Clip;
    bool Loop = false, Mute = false;
    float Volume = 1;

    AudioSource Source;

    void OnCreated() override;
    void OnDisabled() override { Source.Stop(); }
};
AUTHORED(SoundPlayer, Clip, Loop, Mute, Volume)

}   // namespace engine
