/*
 * Looks sounds up by name in the sound table and plays them on two layers, one for music and one
 * for effects, while clicks and skill sounds go out as events. PlaySkill skips the table and hands
 * its name straight to the audio engine. Repeated effects are held back by the times in
 * _soundCDDic, and delayed calls are spawned under _life. Switching effects off takes a mute for
 * the layer, a flag for skill sounds and a setting of UiRoot for clicks.
 */
#include "framework/sound/SoundManager.h"

#include "engine/audio/Audio.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/ui/UiRoot.h"
#include "framework/table/TableManager.h"
#include "tables/SkillCfg.h"
#include "tables/SoundTableCfg.h"

namespace game {
namespace {

using engine::Audio;
using engine::SoundLayer;

std::string LocationOf(std::string_view name) { return "Sound/" + std::string(name); }

}   // namespace

SoundManager::SoundManager() = default;
SoundManager::~SoundManager() = default;

void SoundManager::Init() {
    // Clicks are sound events, which don't interrupt the current effect.
    engine::UiRoot::Get().SetSoundPlayer([](const std::string& name) {
        // A click without a name of its own uses the common button sound.
        if (const SoundTableCfg* row = FindRow(name.empty() ? "ClickTheButton" : name)) Audio::PlayEvent(row->Name);
    });
}

const SoundTableCfg* SoundManager::FindRow(std::string_view soundName) {
    const auto* row = TableManager::Ins().GetTableData<SoundTableCfg>(soundName);
    if (!row) engine::Log(engine::LogLevel::Warning, "未找到文件：", soundName);
    return row;
}

void SoundManager::PlayBgm(SoundNameDefine name, bool loop) {
    const SoundTableCfg* row = FindRow(engine::NameOf(name));
    // An unknown name ends the current music instead of letting it play on in the wrong place.
    if (!row) return StopBgm();
    // The harbour's music goes on where it was left, or its first bars would be heard after every battle.
    const bool goesOn = name == SoundNameDefine::BackgroundMusic;
    Audio::Play(SoundLayer::Music, LocationOf(row->Name), loop,
                goesOn ? Audio::From::LastPosition : Audio::From::Start);
}

void SoundManager::PlayBgm(SoundNameDefine name, engine::Callback<void()> callback) {
    PlayBgm(name, false);
    // PlayBgm doesn't say whether it found the row, so it is looked up again; without one the
    // callback never runs. The wait is timed by the clip's length, so StopBgm doesn't cancel it.
    if (const auto* row = FindRow(engine::NameOf(name)))
        Spawn(_life, CallAfter(Audio::ClipLength(LocationOf(row->Name)), std::move(callback)));
}

engine::Task<> SoundManager::CallAfter(double seconds, engine::Callback<void()> callback) {
    co_await engine::Delay(int(seconds) * 1000);
    if (callback) callback();
}

void SoundManager::StopBgm() {
    constexpr float fadeSeconds = 0.5f;
    Audio::Stop(SoundLayer::Music, fadeSeconds);
}

engine::Task<> SoundManager::PlayLater(SoundNameDefine name, int delayMs) {
    co_await engine::Delay(delayMs);
    // The cooldown is checked now, when the delay is over, and not when the sound was ordered.
    PlayEft(name);
}

void SoundManager::Play(std::string_view soundName) {
    const float timeScale = engine::Clock::TimeScale();
    // Effects follow the speed of the game: at a time scale of 2 the pitch is 2. A paused game has
    // a scale of 0, which is no usable pitch, so 1 is taken.
    Audio::SetPitch(SoundLayer::Sound, timeScale == 0 ? 1 : timeScale);
    const SoundTableCfg* row = FindRow(soundName);
    if (!row) return;

    const double now = engine::Clock::UnscaledTime();
    const double* begun = _soundCDDic.Find(soundName);
    // With a Cd of 5000 the pause is 0.5: after a start at 10.0, a call at 10.3 is dropped and one
    // at 10.5 plays. A dropped call neither renews the time nor cuts the current effect, as both
    // happen below.
    if (begun && now < *begun + row->Cd / 10'000.0) return;
    _soundCDDic.Set(soundName, now);
    StopEft();
    Audio::Play(SoundLayer::Sound, LocationOf(row->Name));
}

void SoundManager::StopEft() { Audio::Stop(SoundLayer::Sound); }

void SoundManager::PlaySkill(std::string_view soundName) {
    // An event names no layer, so the flag is checked here; what is skipped isn't made up for
    // later.
    if (_areEffectsOn) Audio::PlayEvent(soundName);
}

void SoundManager::PreLoadCombatSound() {
    // A set, so that a sound shared by several skills is preloaded once.
    engine::OrderedSet<std::string> sounds;
    for (const SkillCfg& skill : TableManager::Ins().GetTable<SkillCfg>())
        for (const std::string_view sound : {skill.SoundAttID, skill.SoundID})
            if (!sound.empty() && !sound.starts_with("M_")) sounds.Add(sound);   // M_ is music
    for (const std::string& sound : sounds) Audio::Preload(LocationOf(sound));
}

void SoundManager::SetActive(bool isMusicOn, bool areEffectsOn) {
    _areEffectsOn = areEffectsOn;
    Audio::Mute(SoundLayer::Music, !isMusicOn);
    Audio::Mute(SoundLayer::Sound, !areEffectsOn);
    engine::UiRoot::Get().SetClickSounds(areEffectsOn);
}

void SoundManager::PauseBgm() { Audio::Pause(SoundLayer::Music); }

void SoundManager::UnPauseBgm() { Audio::Resume(SoundLayer::Music); }

void SoundManager::PlayEftDely(SoundNameDefine name, int delyMs) { Spawn(_life, PlayLater(name, delyMs)); }

}   // namespace game
