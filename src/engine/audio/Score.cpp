/*
 * Turns the text of a score into instruments and notes with absolute times in seconds. Each line
 * either changes a setting, defines an instrument, adds notes to the current part or plays parts.
 * Notes are collected in parts with times counted from the part's beginning, and playing a part
 * copies them into the score, shifted to where it starts. Lines take effect in order, so an
 * instrument must stand before its notes and a part before the line that plays it. Whatever is
 * malformed throws, and the reader puts the line number in front.
 */
#include "engine/audio/Score.h"

#include "engine/text/Parse.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <stdexcept>

namespace engine {
namespace {

using Wave = Instrument::Wave;

float Number(std::string_view text) {
    const std::optional<float> number = ParseFloat(text);
    if (!number) throw std::runtime_error("\"" + std::string(text) + "\" is no number");
    return *number;
}

float Positive(std::string_view text) {
    const float number = Number(text);
    // Written as a negation so that NaN is refused too, along with 0 and 100000 themselves.
    if (!(number > 0 && number < 100000)) throw std::runtime_error("\"" + std::string(text) + "\" is out of range");
    return number;
}

Wave ReadWave(std::string_view name) {
    constexpr std::array<std::pair<std::string_view, Wave>, 7> waves{{{"sine", Wave::Sine},
                                                                      {"triangle", Wave::Triangle},
                                                                      {"square", Wave::Square},
                                                                      {"saw", Wave::Saw},
                                                                      {"noise", Wave::Noise},
                                                                      {"pluck", Wave::Pluck},
                                                                      {"bell", Wave::Bell}}};
    for (const auto& [waveName, wave] : waves)
        if (waveName == name) return wave;
    throw std::runtime_error("no wave \"" + std::string(name) + '"');
}

// The reference points into the given instrument, so that ReadInstrument can assign through it.
float& Setting(Instrument& instrument, std::string_view name) {
    const std::array<std::pair<std::string_view, float*>, 10> settings{{{"attack", &instrument.Attack},
                                                                        {"decay", &instrument.Decay},
                                                                        {"sustain", &instrument.Sustain},
                                                                        {"release", &instrument.Release},
                                                                        {"slide", &instrument.Slide},
                                                                        {"vibrato", &instrument.Vibrato},
                                                                        {"detune", &instrument.Detune},
                                                                        {"low", &instrument.LowPass},
                                                                        {"high", &instrument.HighPass},
                                                                        {"sweep", &instrument.Sweep}}};
    for (const auto& [settingName, value] : settings)
        if (settingName == name) return *value;
    throw std::runtime_error("instruments have no \"" + std::string(name) + '"');
}

Instrument ReadInstrument(const std::vector<std::string_view>& words) {
    // Three words and then pairs make an odd count: "voice flute sine attack 0.1" has five.
    if (words.size() < 3 || words.size() % 2 == 0)
        throw std::runtime_error("expected: voice NAME WAVE [SETTING VALUE]…");
    Instrument instrument;
    instrument.Name = words[1];
    instrument.Shape = ReadWave(words[2]);
    for (size_t i = 3; i < words.size(); i += 2) Setting(instrument, words[i]) = Number(words[i + 1]);
    return instrument;
}

// "A4" is 440 Hz, "Bb3" and "C#5" are half tones.
float ReadPitch(std::string_view text) {
    // A letter's index is its distance from C in half tones: D is 2, F is 5, B is 11. The spaces
    // stand for the notes between, so a space as input has to be refused below.
    constexpr std::string_view letters = "C D EF G A B";
    const size_t letter = text.empty() || text[0] == ' ' ? std::string_view::npos : letters.find(text[0]);
    if (letter == std::string_view::npos) throw std::runtime_error("no note \"" + std::string(text) + '"');
    int halfTones = int(letter);
    std::string_view octave = text.substr(1);
    if (octave.starts_with('#')) ++halfTones;
    if (octave.starts_with('b')) --halfTones;
    if (octave.starts_with('#') || octave.starts_with('b')) octave.remove_prefix(1);
    if (octave.size() != 1 || octave[0] < '0' || octave[0] > '9')
        throw std::runtime_error("no note \"" + std::string(text) + '"');
    // Counted from A4: "A4" gives 9 + 48 - 57 = 0, and "Bb3" gives 10 + 36 - 57 = -11, which is
    // about 233 Hz.
    halfTones += 12 * (octave[0] - '0') - 57;
    return 440 * std::exp2(float(halfTones) / 12);
}

// Holds the state that carries over from line to line. Use one for a single text, since Read moves
// the score out.
class Reader {
public:
    Score Read(std::string_view text) {
        int number = 0;
        while (!text.empty()) {
            // A last line without a line break ends with the text; the same cap below keeps
            // remove_prefix within bounds.
            const size_t end = std::min(text.find('\n'), text.size());
            ++number;
            try {
                ReadLine(text.substr(0, end));
            } catch (const std::runtime_error& error) {
                throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
            }
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        Finish();
        return std::move(_score);
    }

private:
    struct Part {
        std::vector<Note> notes;
        std::map<int, double> ends;   // of what each instrument plays so far
    };

    void ReadLine(std::string_view line) {
        if (line.find_first_not_of(" \t\r") == std::string_view::npos || line.starts_with('#')) return;
        // The space after the colon matters: in "flute 0.5: C4:2 D4" the split comes after 0.5,
        // not inside the note C4:2. This is tested before the keywords, so a line with ": " is
        // read as notes whatever its first word.
        if (const size_t colon = line.find(": "); colon != std::string_view::npos)
            return ReadNotes(SplitWords(line.substr(0, colon)), SplitWords(line.substr(colon + 1)));
        const auto words = SplitWords(line);
        if (words[0] == "voice") return _score.Instruments.push_back(ReadInstrument(words));
        // A tempo of 120 makes a beat 0.5 seconds. ReadNote converts beats at once, so a new tempo
        // leaves earlier notes as they are.
        if (words[0] == "tempo" && words.size() == 2) return void(_secondsPerBeat = 60 / double(Positive(words[1])));
        if (words[0] == "volume" && words.size() == 2) return void(_score.Volume = Positive(words[1]));
        if (words[0] == "vary" && words.size() == 2) return void(_score.Vary = Positive(words[1]));
        if (words[0] == "loop" && words.size() == 1) return void(_score.Loops = true);
        // Naming a part again goes on where it ended instead of starting it afresh.
        if (words[0] == "part" && words.size() == 2) return void(_part = &_parts[std::string(words[1])]);
        // Copies the parts as they are now; notes added to them later are not heard in this place.
        if (words[0] == "play") return PlayParts({words.begin() + 1, words.end()});
        // The last form is tested the other way round: only a proper echo line gets past this.
        if (words[0] != "echo" || words.size() != 3)
            throw std::runtime_error("can't read \"" + std::string(line) + '"');
        _score.EchoTime = double(Positive(words[1]));
        // Below 1 the echo dies away, and the logarithm in Finish can't become zero.
        _score.EchoVolume = std::clamp(Number(words[2]), 0.f, 0.9f);
    }

    // NAME VOLUME [xTIMES]: the notes follow those of the last line of the same instrument.
    void ReadNotes(const std::vector<std::string_view>& head, const std::vector<std::string_view>& notes) {
        const bool repeats = head.size() == 3 && head[2].starts_with('x');
        if (head.size() != 2 && !repeats) throw std::runtime_error("expected: VOICE VOLUME [xTIMES]: NOTES");
        const int player = FindInstrument(head[0]);
        // A fraction is dropped, so x2.5 plays twice. The cap keeps a short line from producing
        // notes without end.
        const int times = repeats ? std::min(int(Positive(head[2].substr(1))), 1000) : 1;
        for (int i = 0; i < times; ++i) {
            // Set anew for each round, or a length given late in the line would change the
            // beginning of the next round.
            double beats = 1;
            for (std::string_view note : notes) ReadNote(note, player, Number(head[1]), beats);
        }
    }

    // If two instruments share a name, the first one is found. The index is what Note.Player
    // holds.
    int FindInstrument(std::string_view name) const {
        for (size_t i = 0; i < _score.Instruments.size(); ++i)
            if (_score.Instruments[i].Name == name) return int(i);
        throw std::runtime_error("no voice \"" + std::string(name) + '"');
    }

    // C4+E4:2 is two notes together for two beats, C4! is louder, - a rest, | nothing. A length holds until the next.
    void ReadNote(std::string_view text, int player, float volume, double& beats) {
        if (text == "|") return;
        if (const size_t colon = text.find(':'); colon != std::string_view::npos) {
            // Written through the reference, so in "C4:2 D4" the second note lasts two beats as
            // well.
            beats = double(Positive(text.substr(colon + 1)));
            text = text.substr(0, colon);
        }
        // The length is already cut off, so the accent goes before the colon, as in C4!:2. It
        // raises a copy of the volume, 0.5 to 0.75 for instance, and covers the whole chord but
        // not the next note.
        if (text.ends_with('!')) {
            constexpr float accent = 1.5f;
            volume *= accent;
            text.remove_suffix(1);
        }
        // An instrument new to the part starts at 0. Each has its own end, so lines of different
        // instruments sound together.
        double& at = _part->ends[player];
        const double length = beats * _secondsPerBeat;
        while (text != "-" && !text.empty()) {
            const size_t plus = std::min(text.find('+'), text.size());
            _part->notes.push_back({player, at, length, ReadPitch(text.substr(0, plus)), volume});
            text.remove_prefix(std::min(plus + 1, text.size()));
        }
        // Moved on only after the loop, so that the notes of a chord start together; a rest adds
        // no note but takes its time. At 120 beats a minute, C4+E4:2 adds two notes at 0 and moves
        // the end to 1.
        at += length;
    }

    // verse+flute chorus: the first two sound together, the third follows.
    void PlayParts(const std::vector<std::string_view>& steps) {
        for (std::string_view step : steps) {
            // Taken before the step's parts are played, since each may lengthen the score. If
            // verse lasts 8 seconds and flute 6, "verse+flute chorus" starts both at 0 and chorus
            // at 8.
            const double start = _score.Length;
            while (!step.empty()) {
                const size_t plus = std::min(step.find('+'), step.size());
                // A lookup with [] would create an empty part for a misspelt name instead of
                // reporting it.
                const auto part = _parts.find(step.substr(0, plus));
                if (part == _parts.end())
                    throw std::runtime_error("no part \"" + std::string(step.substr(0, plus)) + '"');
                PlayPart(part->second, start);
                step.remove_prefix(std::min(plus + 1, step.size()));
            }
        }
    }

    void PlayPart(const Part& part, double start) {
        for (Note note : part.notes) {
            note.Start += start;
            _score.Notes.push_back(note);
        }
        // The ends count rather than the notes, so a rest at the end of a part delays what
        // follows.
        for (const auto& [player, end] : part.ends) _score.Length = std::max(_score.Length, start + end);
    }

    // Waits for the last line, because releases, loop and echo may be set anywhere. An echo of 0.5
    // every 0.3 seconds takes 2 / 0.301, or about 6.6 returns, to fade by 40 dB, which adds 2
    // seconds.
    void Finish() {
        // Without any played notes, those written outside a named part are the score.
        if (_score.Notes.empty()) PlayPart(_parts[""], 0);
        if (_score.Notes.empty()) throw std::runtime_error("it has no notes");
        // A loop keeps its exact musical length, or each round would begin late; PlayNotes wraps
        // what rings on.
        if (_score.Loops) return;
        for (const Note& note : _score.Notes) {
            // Every note is checked, since an early one with a long release can outlast the last.
            const double ringing = double(_score.Instruments[size_t(note.Player)].Release);
            _score.Length = std::max(_score.Length, note.Start + note.Length + ringing);
        }
        // Until the echo is 40 dB down.
        if (_score.EchoVolume > 0) _score.Length += _score.EchoTime * -2 / std::log10(double(_score.EchoVolume));
    }

    Score _score;
    double _secondsPerBeat = 0.5;
    std::map<std::string, Part, std::less<>> _parts;
    // Must be declared after _parts, which it points into. A map doesn't move its elements, so the
    // pointer holds while parts are added.
    Part* _part = &_parts[""];   // where notes are added; "" until one is named
};

}   // namespace

Score ReadScore(std::string_view text) { return Reader().Read(text); }

}   // namespace engine
