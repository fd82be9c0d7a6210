#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How an instrument sounds. Times in seconds.
struct Instrument {
    enum class Wave { Sine, Triangle, Square, Saw, Noise, Pluck, Bell };

    std::string Name;
    Wave Shape = Wave::Sine;
    float Attack = 0.005f, Decay = 0.3f, Sustain = 0, Release = 0.08f;
    float Slide = 0;                   // semitones from the beginning of a note to its end
    float Vibrato = 0;                 // semitones up and down
    float Detune = 0;                  // semitones to a second voice beside the first; 0: none
    float LowPass = 0, HighPass = 0;   // Hz; 0: open
    float Sweep = 1;                   // the low pass ends at so many times its value
};

struct Note {
    int Player = 0;   // index of the instrument
    double Start = 0, Length = 0;
    float Frequency = 0;
    float Volume = 1;
};

// A sound written as text: instruments and what they play. content/sounds/README.md describes the form.
struct Score {
    std::vector<Instrument> Instruments;
    std::vector<Note> Notes;
    double Length = 0;     // seconds, with what rings on after the last note
    bool Loops = false;    // the tail is mixed into the beginning
    float Volume = 0.7f;   // of the loudest moment
    float Vary = 0;        // semitones up or down by which a repeat may differ
    double EchoTime = 0;
    float EchoVolume = 0;
};

// Throws std::runtime_error, with the line number, if the text is malformed.
Score ReadScore(std::string_view text);

}   // namespace engine
