/*
 * Plays one clip and works out its position from the clock instead of asking the mixer, so timing
 * also holds in silence. The position is stored together with the moment it was true, and Position
 * adds the time since then, scaled by pitch. Changes to loop, pitch or pause therefore call Update
 * before and after. Play and SetClip begin with Stop, which clears what the last clip left.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Task.h"
#include "engine/core/task/Worker.h"

#include <algorithm>
#include <cmath>

namespace engine {

AudioSource::~AudioSource() { Stop(); }

void AudioSource::SetClip(std::string_view location) { SetClip(Assets::Load<Sound>(location)); }

void AudioSource::SetClip(Asset<Sound> clip) {
    Stop();
    _clip = std::move(clip);
}

void AudioSource::Play(double fromSecond) {
    Stop();
    if (!_clip) return;
    _isStarted = true;
    _position = fromSecond;
    _since = Clock::UnscaledTime();
    Audio::NotePlayed(_clip.Location());
    if (!Audio::Speaker()) return;
    if (_clip->Rendered()) return Hear();
    Spawn(_life, [](AudioSource& self) -> Task<> {
        // Shares the sound with the worker, so rendering doesn't depend on this source's handle.
        const auto render = [sound = self._clip.Share()] { sound->Render(); };
        co_await Worker(render);
        self.Hear();
    }(*this));
}

void AudioSource::Hear() { _number = Audio::Speaker()->Play(_clip->Rendered(), _voice, _position); }

void AudioSource::Stop(float fadeSeconds) {
    _life.Renew();
    if (Mixer* speaker = Audio::Speaker()) speaker->Stop(_number, fadeSeconds);
    _number = 0;
    _isStarted = _voice.IsPaused = false;
    _position = 0;
}

void AudioSource::SetLoop(bool loops) {
    Update();
    _voice.Loops = loops;
    Update();
}

void AudioSource::SetMute(bool muted) {
    _isMuted = muted;
    Update();
}

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.f, 1.f);
    Update();
}

void AudioSource::SetPitch(float pitch) {
    // Without this, 10 seconds played at pitch 1 would count as 20 after a change to pitch 2.
    Update();
    _voice.Pitch = std::clamp(pitch, 0.1f, 10.f);
    Update();
}

bool AudioSource::IsPlaying() const {
    return _isStarted && !_voice.IsPaused && (_voice.Loops || Position() < Length());
}

double AudioSource::Position() const {
    if (!_isStarted) return 0;
    const double passed = _voice.IsPaused ? 0 : Clock::UnscaledTime() - _since;
    // From second 1 at pitch 2, 3 seconds later this is 7. In a clip of 5 seconds, a loop is then
    // at 2, and a single play has ended at 5.
    const double position = _position + passed * double(_voice.Pitch);
    return _voice.Loops ? std::fmod(position, Length()) : std::min(position, Length());
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    Update();
    _voice.IsPaused = true;
    Update();
}

void AudioSource::Resume() {
    if (!_voice.IsPaused) return;
    // Still paused here, so the position stays and only its moment moves to now; the pause itself
    // isn't counted.
    Update();
    _voice.IsPaused = false;
    Update();
}

// Advances the position at the old settings, then passes the new ones to the mixer.
void AudioSource::Update() {
    _position = Position();
    _since = Clock::UnscaledTime();
    _voice.Volume = _isMuted ? 0 : _volume;
    if (Mixer* speaker = Audio::Speaker()) speaker->Change(_number, _voice);
}

}   // namespace engine
