#pragma once

#include "engine/assets/Assets.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/Sound.h"
#include "engine/core/task/Life.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Plays one clip at a time, on request. Without a display it is silent, but takes just as long.
class AudioSource {
public:
    AudioSource() = default;
    ~AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    // Stops the previous clip. An unknown clip is logged once and plays nothing.
    void SetClip(std::string_view location);
    void SetClip(Asset<Sound> clip);
    std::string_view Clip() const { return _clip.Location(); }

    void Play(double fromSecond = 0);
    void Stop(float fadeSeconds = 0);   // it counts as over at once

    void SetLoop(bool loops);
    void SetMute(bool muted);   // it plays on silently
    void SetVolume(float volume);
    void SetPitch(float pitch);
    bool IsMuted() const { return _isMuted; }

    bool IsPlaying() const;    // not while paused
    double Position() const;   // seconds from the beginning of the clip

    // Nothing in the game calls these yet.
    void Pause();
    void Resume();

private:
    void Hear();
    void Update();
    double Length() const { return _clip ? _clip->Length() : 0; }

    Asset<Sound> _clip;
    Mixer::Voice _voice;
    float _volume = 1;
    bool _isMuted = false;
    bool _isStarted = false;
    double _position = 0, _since = 0;   // where it was, and when
    uint32_t _number = 0;               // in the mixer
    Life _life;
};

}   // namespace engine
