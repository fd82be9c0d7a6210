/*
 * Hands the authored settings to the audio source when the component is created.
 */
#include "engine/audio/SoundPlayer.h"

namespace engine {

void SoundPlayer::OnCreated() {
    if (!Clip.empty()) Source.SetClip(Clip);
    Source.SetLoop(Loop);
    Source.SetMute(Mute);
    Source.SetVolume(Volume);
}

}   // namespace engine
