#include "engine/app/Run.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/audio/Synth.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <tuple>
#include <vector>

using namespace engine;

namespace {

constexpr const char* beep = "tempo 60\nvoice v sine sustain 1 release 0.01\nv 1: A4:0.89";

struct AudioTest : testing::Test {
    Program program{[] {
        RunOptions options;
        options.Headless = true;
        options.FrameTime = 0.25;
        options.ContentFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
        return options;
    }()};

    AudioTest() { Assets::AddBuiltIn("Sound/Beep.sound", beep); }
};

// The same length and states as with a loudspeaker.
TEST_F(AudioTest, SilenceTakesAsLongAsSound) {
    EXPECT_NEAR(Audio::ClipLength("Sound/Beep"), 0.9, 0.001);
    EXPECT_EQ(Audio::ClipLength("Sound/Nothing"), 0);

    Audio::Play(SoundLayer::Sound, "Sound/Beep");
    for (int i = 0; i < 3; ++i) program.Frame();
    EXPECT_TRUE(Audio::IsPlaying(SoundLayer::Sound));
    Audio::Pause(SoundLayer::Sound);
    for (int i = 0; i < 8; ++i) program.Frame();
    EXPECT_FALSE(Audio::IsPlaying(SoundLayer::Sound));
    Audio::Resume(SoundLayer::Sound);
    EXPECT_TRUE(Audio::IsPlaying(SoundLayer::Sound));
    program.Frame();
    EXPECT_FALSE(Audio::IsPlaying(SoundLayer::Sound));

    Audio::Play(SoundLayer::Music, "Sound/Beep", true);
    for (int i = 0; i < 8; ++i) program.Frame();
    EXPECT_TRUE(Audio::IsPlaying(SoundLayer::Music));
    Audio::Play(SoundLayer::Music, "Sound/Nothing");   // takes the place of what played
    EXPECT_FALSE(Audio::IsPlaying(SoundLayer::Music));

    Audio::PlayEvent("Beep");
    EXPECT_EQ(Audio::Played().size(), 3u);
    EXPECT_EQ(Audio::Played().back(), "Sound/Beep");

    // Many hits at once sound as one.
    Audio::PlayEvent("Beep");
    EXPECT_EQ(Audio::Played().size(), 3u);
    for (int i = 0; i < 8; ++i) program.Frame();
    Audio::PlayEvent("Beep");
    EXPECT_EQ(Audio::Played().size(), 4u);
}

// The device takes the samples and throws them away.
TEST_F(AudioTest, RendersWhatIsHeardForTheFirstTime) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio::Start(false);
    unsetenv("SDL_AUDIODRIVER");
    ASSERT_NE(Audio::Speaker(), nullptr);
    const auto sound = Assets::Load<Sound>("Sound/Beep"), coins = Assets::Load<Sound>("Sound/GetCoins");
    Audio::Play(SoundLayer::Sound, "Sound/Beep");
    Audio::Preload("Sound/GetCoins");
    for (int i = 0; i < 100 && !(sound->Rendered() && coins->Rendered()); ++i) program.Frame();
    program.Frame();
    EXPECT_TRUE(sound->Rendered() && coins->Rendered());
    Audio::Play(SoundLayer::Sound, "Sound/GetCoins");
}

TEST_F(AudioTest, AnObjectSoundsWhileItIsShown) {
    SoundPlayer& player = Scene::Create("parrot").Add<SoundPlayer>();
    player.Source.SetClip("Sound/Beep");
    EXPECT_FALSE(player.Source.IsPlaying());
    player.Source.Play();
    EXPECT_TRUE(player.Source.IsPlaying());
    player.Object().SetShown(false);
    EXPECT_FALSE(player.Source.IsPlaying());
}

TEST_F(AudioTest, EverySoundOfTheGameCanBeRead) {
    const auto sounds = Assets::LoadAll<Sound>("Sound");
    EXPECT_GT(sounds.size(), 30u);
    for (const auto& sound : sounds) {
        ASSERT_TRUE(sound) << sound.Location();
        const bool isMusic = sound.Location().find("/M_") != std::string_view::npos;
        EXPECT_LT(sound->Length(), isMusic ? 100 : 6) << sound.Location();
    }
}

TEST(Score, TellsWhatIsWrong) {
    for (const char* wrong : {"", "tempo 0", "tempo fast", "v 1: A4", "voice v sine\nv 1: H4", "voice v sine\nv 1: A",
                              "voice v sine\nv: A4", "voice v horn\nv 1: A4", "voice v sine loud 3\nv 1: A4",
                              "voice v sine\nv 1: A4:0", "sing", "voice v sine\npart a\nv 1: A4\nplay b"})
        EXPECT_THROW(ReadScore(wrong), std::runtime_error) << wrong;
}

TEST(Score, PlaysPartsTogetherAndInTurn) {
    const Score score = ReadScore(R"(tempo 60
voice low sine release 0.5
voice high sine release 0.5
part verse
low 0.4: A3:2
part tune
high 0.4: A5! A5
play verse verse+tune)");
    EXPECT_DOUBLE_EQ(score.Length, 4.5);
    std::vector<std::tuple<double, float, float>> notes;
    for (const Note& note : score.Notes) notes.emplace_back(note.Start, note.Frequency, note.Volume);
    EXPECT_EQ(notes, (decltype(notes){{0, 220.f, 0.4f}, {2, 220.f, 0.4f}, {2, 880.f, 0.4f * 1.5f}, {3, 880.f, 0.4f}}));
}

// 440 times a second up and down.
TEST(Synth, KeepsThePitch) {
    for (const char* wave : {"sine", "triangle", "saw", "square"}) {
        const auto samples = Render(ReadScore("tempo 60\nvoice v " + std::string(wave) + " sustain 1\nv 1: A4:1"));
        int rises = 0;
        for (size_t i = 1; i < SampleRate; ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
        EXPECT_NEAR(rises, 440, 1) << wave;
    }
}

// A string of whole samples would be a quarter tone sharp up here.
TEST(Synth, TunesHighStrings) {
    const auto samples = Render(ReadScore("tempo 60\nvoice v pluck sustain 1 low 1000\nv 1: E6:1"));
    constexpr size_t from = SampleRate / 20, end = from + SampleRate / 5;
    int rises = 0;
    for (size_t i = from; i < end; ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_NEAR(rises, 1318.51 / 5, 1);
}

TEST(Mixer, PlaysLoopsAndEnds) {
    const auto samples = std::make_shared<const std::vector<int16_t>>(1000, int16_t(8000));
    std::vector<int16_t> heard(1500);
    Mixer mixer;
    const auto loudAt = [&](size_t i) { return std::abs(heard[i]) > 1000; };

    mixer.Play(samples, {.Pitch = 2});
    mixer.Fill(heard);
    EXPECT_TRUE(loudAt(490) && !loudAt(510));   // an octave higher, half as long

    const uint32_t loop = mixer.Play(samples, {.Loops = true});
    mixer.Fill(heard);
    EXPECT_TRUE(loudAt(1400));
    mixer.Change(loop, {.IsPaused = true, .Loops = true});
    mixer.Fill(heard);
    EXPECT_FALSE(loudAt(1400));
    mixer.Change(loop, {.Loops = true});
    mixer.Fill(heard);
    EXPECT_TRUE(loudAt(1400));
    mixer.Stop(loop);
    mixer.Fill(heard);
    mixer.Fill(heard);
    EXPECT_EQ(std::accumulate(heard.begin(), heard.end(), 0), 0);
}

TEST(Mixer, BeginsInTheMiddleAndFadesOut) {
    std::vector<int16_t> ramp(SampleRate), heard(SampleRate / 4);
    for (size_t i = SampleRate / 2; i < ramp.size(); ++i) ramp[i] = 8000;
    Mixer mixer;
    const uint32_t sound = mixer.Play(std::make_shared<const std::vector<int16_t>>(ramp), {.Loops = true}, 0.5);
    mixer.Stop(sound, 0.2f);
    mixer.Fill(heard);
    EXPECT_NEAR(heard[0], 8000, 100);
    EXPECT_NEAR(heard[SampleRate / 10], 4000, 100);
    EXPECT_EQ(heard.back(), 0);
}

TEST(Mixer, ManyLoudSoundsDoNotWrapAround) {
    const auto samples = std::make_shared<const std::vector<int16_t>>(2000, int16_t(25'000));
    std::vector<int16_t> heard(1500);
    Mixer mixer;
    for (int i = 0; i < 24; ++i) mixer.Play(samples, {});
    mixer.Fill(heard);
    EXPECT_GT(*std::min_element(heard.begin() + 200, heard.end()), 30'000);
}

}   // namespace
