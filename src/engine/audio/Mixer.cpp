/*
 * Keeps a list of playing sounds and adds them up whenever the device asks for output. Play,
 * Change and Stop only edit list entries under the mutex; Fill, under the same mutex, advances
 * each sound through AddTo and erases those that are over. Volumes glide from sample to sample, so
 * an edit takes effect without a jump.
 */
#include "engine/audio/Mixer.h"

#include "engine/audio/Synth.h"

#include <algorithm>
#include <cmath>

namespace engine {

uint32_t Mixer::Play(Sound::Samples samples, const Voice& voice, double fromSecond) {
    std::lock_guard lock(_mutex);
    // A start beyond the end lands on the last sample, and a negative one on the first.
    const double at = std::min(fromSecond * SampleRate, double(samples->size()) - 1);
    _playing.push_back({++_lastNumber, std::move(samples), voice});
    _playing.back().volume = voice.Volume;   // no fade at the start
    _playing.back().at = std::max(at, 0.0);
    return _lastNumber;
}

void Mixer::Change(uint32_t number, const Voice& voice) {
    std::lock_guard lock(_mutex);
    if (Playing* playing = Find(number)) playing->voice = voice;
}

void Mixer::Stop(uint32_t number, float fadeSeconds) {
    std::lock_guard lock(_mutex);
    Playing* playing = Find(number);
    if (!playing) return;
    playing->isEnding = true;
    playing->fall = fadeSeconds > 0 ? playing->volume / (fadeSeconds * SampleRate) : 0;
}

// Call it with _mutex held and don't keep the pointer after unlocking: Play and Fill move the
// elements.
Mixer::Playing* Mixer::Find(uint32_t number) {
    const auto found = std::find_if(_playing.begin(), _playing.end(),
                                    [&](const Playing& playing) { return playing.number == number; });
    return found == _playing.end() ? nullptr : &*found;
}

void Mixer::Fill(std::span<int16_t> output) {
    std::lock_guard lock(_mutex);
    _sum.assign(output.size(), 0.f);
    std::erase_if(_playing, [&](Playing& playing) { return !AddTo(_sum, playing); });
    for (size_t i = 0; i < output.size(); ++i) {
        // A soft limiter: single sounds hardly change, and many at once never reach 1.
        const float value = _sum[i] / 32768;
        // A sum of 1 comes out as 0.84, and even a huge one stays below 32700, so the cast can't
        // overflow.
        output[i] = int16_t(32700 * value / std::sqrt(std::sqrt(1 + value * value * value * value)));
    }
}

bool Mixer::AddTo(std::span<float> sum, Playing& playing) {
    const std::vector<int16_t>& samples = *playing.samples;
    const double size = double(samples.size());
    const bool silent = playing.isEnding || playing.voice.IsPaused;
    const float target = silent ? 0 : playing.voice.Volume;
    for (float& value : sum) {
        // A timed fade falls by equal steps. Otherwise each sample closes 0.5% of the gap to the
        // target: from 1 to below 0.001 in about 1380 samples, or 31 ms.
        playing.volume += playing.fall > 0 ? -playing.fall : 0.005f * (target - playing.volume);
        // A paused sound leaves before its position moves, and stays in the list to be resumed; an
        // ending one is erased.
        if (silent && playing.volume < 0.001f) return !playing.isEnding;
        const size_t index = size_t(playing.at);
        const float between = float(playing.at - double(index));
        const float next = index + 1 < samples.size() ? samples[index + 1] : playing.voice.Loops ? samples[0] : 0;
        value += playing.volume * (samples[index] + between * (next - samples[index]));
        playing.at += double(playing.voice.Pitch);
        if (playing.at < size) continue;
        if (!playing.voice.Loops) return false;
        playing.at = std::fmod(playing.at, size);
    }
    return true;
}

}   // namespace engine
