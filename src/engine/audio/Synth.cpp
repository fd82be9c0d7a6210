#include "engine/audio/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <tuple>

namespace engine {
namespace {

using Wave = Instrument::Wave;

constexpr float rate = SampleRate;
constexpr float turn = 2 * std::numbers::pi_v<float>;

// Smooths a jump in a waveform, which would otherwise cause aliasing.
float SmoothJump(float phase, float step) {
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

class Noise {
public:
    explicit Noise(uint32_t seed) : _bits(seed * 0x9E3779B9u | 1) {}

    float Next() {
        _bits ^= _bits << 13;
        _bits ^= _bits >> 17;
        _bits ^= _bits << 5;
        return float(int32_t(_bits)) * 0x1p-31f;
    }

private:
    uint32_t _bits;
};

// One sounding wave without its envelope.
class Oscillator {
public:
    Oscillator(Wave wave, float frequency, uint32_t seed) : _wave(wave), _noise(seed) {
        if (wave != Wave::Pluck) return;
        _string.resize(size_t(std::max(2.f, std::round(rate / frequency))));
        for (float& value : _string) value = _noise.Next();
        // A string whose middle is off centre would push the whole sound off centre.
        const float middle = std::accumulate(_string.begin(), _string.end(), 0.f) / float(_string.size());
        for (float& value : _string) value -= middle;
    }

    float Next(float frequency) {
        const float step = std::min(frequency / rate, 0.45f);
        _phase += step;
        if (_phase >= 1) {
            _phase -= 1;
            ++_turns;
        }
        switch (_wave) {
            case Wave::Sine:
                return std::sin(turn * _phase);
            case Wave::Triangle:
                return 4 * std::abs(_phase - 0.5f) - 1;
            case Wave::Square:
                return Square(step);
            case Wave::Saw:
                return 2 * _phase - 1 - SmoothJump(_phase, step);
            case Wave::Noise:
                return _noise.Next();
            case Wave::Pluck:
                return Pluck(step);
            case Wave::Bell:
                return Bell();
        }
        return 0;
    }

private:
    float Square(float step) const {
        const float half = _phase < 0.5f ? _phase + 0.5f : _phase - 0.5f;
        return (_phase < 0.5f ? 1.f : -1.f) + SmoothJump(_phase, step) - SmoothJump(half, step);
    }

    // A string swings at a pitch of its own near the wanted one, so it is read a little faster or slower.
    float Pluck(float step) {
        for (_ahead += step * (float(_string.size()) - 0.5f); _ahead >= 1; _ahead -= 1) {
            _last = _swing;
            _swing = Swing();
        }
        return _last + _ahead * (_swing - _last);
    }

    // It loses its overtones as it swings.
    float Swing() {
        const size_t next = (_place + 1) % _string.size();
        const float value = _string[_place];
        _string[_place] = 0.498f * (value + _string[next]);
        _place = next;
        return value;
    }

    // The overtones of a bell are no multiples of its pitch, and the higher ones fade sooner.
    float Bell() {
        const float phase = turn * (float(_turns) + _phase);
        _overtones *= 0.9999f;
        return 0.55f * std::sin(phase) + 0.3f * _overtones * std::sin(2.76f * phase) +
               0.15f * _overtones * _overtones * std::sin(5.4f * phase);
    }

    Wave _wave;
    float _phase = 0, _overtones = 1;
    int _turns = 0;
    Noise _noise;
    std::vector<float> _string;
    size_t _place = 0;
    float _ahead = 0, _last = 0, _swing = 0;   // how far it has been read beyond the last of two values
};

// A low pass of the second order and a high pass of the first; 0 Hz is open.
class Filter {
public:
    void Tune(float lowHz, float highHz) {
        _low = lowHz > 0 ? Share(lowHz) : 1;
        _high = highHz > 0 ? Share(highHz) : 0;
    }

    float Pass(float value) {
        _first += _low * (value - _first);
        _second += _low * (_first - _second);
        _slow += _high * (_second - _slow);
        return _second - _slow;
    }

private:
    static float Share(float hz) { return 1 - std::exp(-turn * std::min(hz, rate / 3) / rate); }

    float _low = 1, _high = 0;   // how far they follow in one sample
    float _first = 0, _second = 0, _slow = 0;
};

float Envelope(const Instrument& instrument, float time, float length) {
    const auto held = [&](float t) {
        if (t < instrument.Attack) return t / instrument.Attack;
        const float fallen = std::exp(-4 * (t - instrument.Attack) / std::max(instrument.Decay, 0.001f));
        return instrument.Sustain + (1 - instrument.Sustain) * fallen;
    };
    if (time < length) return held(time);
    const float left = 1 - (time - length) / std::max(instrument.Release, 0.001f);
    return held(length) * std::max(left, 0.f);
}

// At full volume, with what rings on after the end.
std::vector<float> PlayNote(const Instrument& instrument, const Note& note) {
    constexpr size_t block = 32;   // often enough for the ear to change pitch, filter and volume
    const float length = float(note.Length);
    std::vector<float> sound(size_t((length + std::max(instrument.Release, 0.001f)) * rate));
    const float secondVoice = std::exp2(instrument.Detune / 12);
    const uint32_t seed = uint32_t(note.Player * 7919) + uint32_t(note.Frequency * 16);   // or all noises sound alike
    Oscillator first(instrument.Shape, note.Frequency, seed);
    Oscillator second(instrument.Shape, note.Frequency * secondVoice, seed + 1);
    Filter filter;
    float frequency = 0, volume = 0, volumeStep = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        if (i % block == 0) {
            const float time = float(i) / rate, passed = std::min(time / length, 1.f);
            const float vibrato = instrument.Vibrato * std::sin(turn * 5.5f * time) * std::min(time * 4, 1.f);
            frequency = note.Frequency * std::exp2((instrument.Slide * passed + vibrato) / 12);
            filter.Tune(instrument.LowPass * std::pow(instrument.Sweep, passed), instrument.HighPass);
            volume = Envelope(instrument, time, length);
            volumeStep = (Envelope(instrument, float(i + block) / rate, length) - volume) / float(block);
        }
        float value = first.Next(frequency);
        if (instrument.Detune != 0) value = 0.5f * (value + second.Next(frequency * secondVoice));
        sound[i] = filter.Pass(value) * volume;
        volume += volumeStep;
    }
    return sound;
}

// Music repeats itself, so each note is computed once for all its places.
void PlayNotes(const Score& score, std::vector<float>& track) {
    const auto key = [](const Note& note) {
        return std::tuple(note.Player, note.Frequency, std::lround(note.Length * rate));
    };
    std::vector<Note> notes = score.Notes;
    std::ranges::stable_sort(notes, {}, key);
    std::vector<float> sound;
    for (size_t i = 0; i < notes.size(); ++i) {
        const Note& note = notes[i];
        if (i == 0 || key(note) != key(notes[i - 1])) sound = PlayNote(score.Instruments[size_t(note.Player)], note);
        size_t at = size_t(note.Start * double(rate));
        for (const float value : sound) {
            if (at >= track.size()) {
                if (!score.Loops) break;
                at %= track.size();
            }
            track[at++] += note.Volume * value;
        }
    }
}

void AddEcho(const Score& score, std::vector<float>& track) {
    const size_t delay = size_t(score.EchoTime * double(rate));
    if (delay == 0 || delay >= track.size() || score.EchoVolume <= 0) return;
    // A loop is gone through twice, so that its beginning has the echo of its end.
    const size_t count = score.Loops ? 2 * track.size() : track.size();
    const std::vector<float> dry = track;
    std::vector<float> ring(delay, 0.f);
    float dull = 0;
    for (size_t i = 0; i < count; ++i) {
        float& echo = ring[i % delay];
        const size_t at = i % track.size();
        track[at] = dry[at] + echo;
        dull += 0.5f * (track[at] * score.EchoVolume - dull);   // each return is duller
        echo = dull;
    }
}

}   // namespace

std::vector<int16_t> Render(const Score& score) {
    std::vector<float> track(std::max<size_t>(1, size_t(score.Length * double(rate))), 0.f);
    PlayNotes(score, track);
    AddEcho(score, track);
    float loudest = 1e-6f;
    for (float value : track) loudest = std::max(loudest, std::abs(value));
    std::vector<int16_t> samples(track.size());
    const float scale = 32767 * std::min(score.Volume, 1.f) / loudest;
    std::transform(track.begin(), track.end(), samples.begin(), [&](float value) { return int16_t(value * scale); });
    return samples;
}

}   // namespace engine
