/*
 * Plays clips on fixed layers and named events on a pool of sources, all held in one shared state.
 * Starting a clip on a layer first stops the old one, which notes its position for a later return.
 * Events are dropped or made quieter depending on how recently the same name started. Start has to
 * run first, because it registers how sounds are made and, unless silent, creates the speaker.
 * Without a speaker the bookkeeping goes on and nothing is heard.
 */
#include "engine/audio/Audio.h"

#include "engine/app/App.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Speaker.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Task.h"
#include "engine/core/task/Worker.h"
#include "engine/math/Random.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <utility>

namespace engine {
namespace {

struct EventSound {
    Asset<Sound> clip;
    // Before the first start, so an event played at time 0 has a gap of 1 second and full volume.
    double lastStart = -1;   // in unscaled seconds
};

struct State {
    std::optional<Speaker> speaker;   // outlives the sources
    Subscription pause;
    std::array<AudioSource, size_t(SoundLayer::Sound) + 1> layers;
    std::map<std::string, double, std::less<>> lastPositions;   // of the clips on the layers, in seconds
    std::vector<std::unique_ptr<AudioSource>> events;
    std::map<std::string, Asset<Sound>, std::less<>> ready;   // what was preloaded stays
    std::map<std::string, EventSound, std::less<>> eventSounds;
    std::vector<std::string> played;
    Rng random{1};   // its own, since the game must not depend on what is heard
    Life life;
};
PerRun<State> state;

AudioSource& Source(SoundLayer layer) { return state->layers[size_t(layer)]; }

// Returns a source that is not playing, or else the oldest one. All are made at once, and none in the middle of a
// fight.
AudioSource& FreeEventSource() {
    constexpr size_t count = 24;
    auto& events = state->events;
    while (events.size() < count) events.push_back(std::make_unique<AudioSource>());
    const auto isFree = [](const auto& source) { return !source->IsPlaying(); };
    auto found = std::ranges::find_if(events, isFree);
    if (found == events.end()) found = events.begin();
    // Moving the chosen source to the back keeps the list in order of last use. If B is free among
    // A, B, C, the order becomes A, C, B and B is returned; if none is free, A is cut off.
    std::rotate(found, found + 1, events.end());   // the oldest sound comes first
    return *events.back();
}

}   // namespace

void Audio::Play(SoundLayer layer, std::string_view clip, bool loop, From from) {
    // Comes before the lookup below, so that restarting the current clip with LastPosition finds
    // the position it has just reached.
    Stop(layer);
    AudioSource& source = Source(layer);
    source.SetClip(clip);
    source.SetLoop(loop);
    const auto last = state->lastPositions.find(clip);
    source.Play(from == From::LastPosition && last != state->lastPositions.end() ? last->second : 0);
}

void Audio::Stop(SoundLayer layer, float fadeSeconds) {
    AudioSource& source = Source(layer);
    // Read before the source stops, which sets its position back to 0.
    if (source.IsPlaying()) state->lastPositions[std::string(source.Clip())] = source.Position();
    source.Stop(fadeSeconds);
}
void Audio::Mute(SoundLayer layer, bool muted) { Source(layer).SetMute(muted); }
bool Audio::IsMuted(SoundLayer layer) { return Source(layer).IsMuted(); }
void Audio::SetPitch(SoundLayer layer, float pitch) { Source(layer).SetPitch(pitch); }

void Audio::PlayEvent(std::string_view name) {
    constexpr double shortestGapSeconds = 0.09, fullVolumeSeconds = 0.5;
    const double now = Clock::UnscaledTime();
    auto known = state->eventSounds.find(name);
    if (known == state->eventSounds.end())
        known = state->eventSounds.emplace(name, EventSound{Assets::Load<Sound>("Sound/" + std::string(name))}).first;
    else if (now - known->second.lastStart < shortestGapSeconds)
        return;
    EventSound& event = known->second;
    // Fetches the previous start while storing the new one. A gap of 0.125 seconds gives the
    // volume sqrt(0.125 / 0.5) = 0.5, and from 0.5 seconds on it is full. Calls dropped above
    // don't move the start, so steady fast repeats still sound now and then.
    const double gap = now - std::exchange(event.lastStart, now);

    AudioSource& source = FreeEventSource();
    source.SetClip(event.clip);
    const float vary = event.clip ? event.clip->Vary() : 0;
    // The variation is in semitones: 12 would double the pitch and -12 halve it.
    source.SetPitch(std::exp2(state->random.Range(-vary, vary) / 12));
    // The volume falls so that any number of repeats has the same energy, and other sounds stay audible.
    source.SetVolume(float(std::sqrt(std::min(gap / fullVolumeSeconds, 1.0))));
    source.Play();
}

void Audio::Preload(std::string_view clip) {
    if (state->ready.contains(clip)) return;
    const Asset<Sound>& sound = state->ready.emplace(clip, Assets::Load<Sound>(clip)).first->second;
    if (!sound || !state->speaker || sound->Rendered()) return;
    // The sound is a parameter because a coroutine keeps its parameters, whereas captures would
    // end with this temporary lambda. The worker's copy keeps the sound alive while it renders.
    Spawn(state->life, [](std::shared_ptr<const Sound> unheard) -> Task<> {
        const auto render = [unheard] { unheard->Render(); };
        co_await Worker(render);
    }(sound.Share()));
}

std::span<const std::string> Audio::Played() { return state->played; }

void Audio::NotePlayed(std::string_view clip) {
    constexpr size_t most = 100;
    std::vector<std::string>& played = state->played;
    if (played.size() < most) return void(played.emplace_back(clip));
    // Brings the oldest entry to the back, where it is overwritten.
    std::rotate(played.begin(), played.begin() + 1, played.end());
    played.back() = clip;
}

void Audio::Start(bool silent) {
    // Registered even when silent, since clips are still loaded for their lengths and positions.
    Assets::AddKind<Sound>(
        {".sound"}, [](const AssetSource& source) { return std::make_shared<const Sound>(ReadScore(source.Bytes)); });
    if (silent) return;
    try {
        state->speaker.emplace();
        // Added only once the speaker exists, which the hook relies on.
        state->pause = App::PauseHooks().Add([] { state->speaker->Pause(App::IsPaused()); });
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, "the game stays silent: ", error.what());
    }
}

Mixer* Audio::Speaker() {
    // Allows for there being no state, so a source can ask for the speaker without needing one.
    State* existing = state.Existing();
    return existing && existing->speaker ? &existing->speaker->Input() : nullptr;
}

bool Audio::IsPlaying(SoundLayer layer) { return Source(layer).IsPlaying(); }

double Audio::Position(SoundLayer layer) { return Source(layer).Position(); }

void Audio::Pause(SoundLayer layer) { Source(layer).Pause(); }

void Audio::Resume(SoundLayer layer) { Source(layer).Resume(); }

double Audio::ClipLength(std::string_view clip) {
    const auto sound = Assets::Load<Sound>(clip);
    return sound ? sound->Length() : 0;
}

}   // namespace engine
