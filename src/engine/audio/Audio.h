#pragma once

#include <span>
#include <string>
#include <string_view>

namespace engine {

class Mixer;

enum class SoundLayer { Music, Ambient, Voice, Sound };

// The game's sound output. Each layer plays one clip at a time; named events play alongside them and each other. Clips
// are assets such as "Sound/GetCoins". An unknown one is logged once and plays nothing.
class Audio {
public:
    // From::LastPosition goes on where a layer last stopped playing the clip.
    enum class From { Start, LastPosition };
    static void Play(SoundLayer layer, std::string_view clip, bool loop = false, From from = From::Start);
    static void Stop(SoundLayer layer, float fadeSeconds = 0);

    // Settings of the layer, which its next clips keep. A muted layer plays on silently.
    static void Mute(SoundLayer layer, bool muted);
    static bool IsMuted(SoundLayer layer);
    static void SetPitch(SoundLayer layer, float pitch);

    // The clip "Sound/NAME". Quick repeats are quieter, and one that has only just begun isn't started again, so many
    // hits don't become noise.
    static void PlayEvent(std::string_view name);

    // Makes a clip ready, so that it sounds at once.
    static void Preload(std::string_view clip);

    // The clips that started most recently, newest last. For tests.
    static std::span<const std::string> Played();

    // For the program, before anything else here.
    static void Start(bool silent);

    // For audio sources.
    static Mixer* Speaker();   // null while silent
    static void NotePlayed(std::string_view clip);

    // Nothing in the game calls these yet.
    static void Pause(SoundLayer layer);
    static void Resume(SoundLayer layer);
    static bool IsPlaying(SoundLayer layer);
    static double Position(SoundLayer layer);          // seconds from the beginning of the clip; 0 after a stop
    static double ClipLength(std::string_view clip);   // seconds; 0 for an unknown one
};

}   // namespace engine
