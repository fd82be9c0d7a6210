/*
 * Checks what SoundManager starts, when it refuses, and that each sound the game asks for exists.
 * The fixture starts Audio, whose list of played clips shows the result in order, and moves time
 * by hand through the loop. Effects and music have separate switches, and music keeps a position
 * that can be taken up again. The last two tests compare tables, sources and content with the
 * clips.
 */
#include "framework/sound/SoundManager.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/core/task/Loop.h"
#include "engine/ui/UiRoot.h"
#include "framework/settings/BuildSettings.h"
#include "support/Sources.h"
#include "support/TestTables.h"
#include "tables/SoundTableCfg.h"

#include <gtest/gtest.h>

#include <regex>

using namespace game;
using engine::Audio;
using engine::SoundLayer;

namespace {

class SoundTest : public testing::Test {
protected:
    SoundTest() {
        // The members below already exist when this body runs, so Init finds the loop and the
        // tables. The content folder comes first because the clips are read from it.
        engine::Assets::SetFolder(BuildSettings::OfThisBuild().ContentFolder());
        Audio::Start(true);
        Sounds().Init();
    }

    static SoundManager& Sounds() { return SoundManager::Ins(); }
    static std::vector<std::string> Played() { return {Audio::Played().begin(), Audio::Played().end()}; }

    engine::Loop loop{engine::Loop::Time::Virtual};
    // ID is the name the code uses, Name the clip: BackgroundMusic plays "Sound/M_Harbour". Slash
    // has no row in SoundTable, as PlaySkill takes the clip's name directly.
    TestTables tables{{"SoundTable",
                       "ID^Name^Cd\n\nGetCoins^GetCoins^1000\nOpenBox^OpenBox^0\n"
                       "ClickTheButton^ClickTheButton^500\nBattleVictory^M_Victory^0\nBackgroundMusic^M_Harbour^0\n"},
                      {"Skill", "ID^SoundAttID^SoundID\n\n1^Slash^M_Battle\n2^^Slash\n"}};
};

}   // namespace

TEST_F(SoundTest, AnEffectWaitsForItsCoolDownAndCutsTheLastOne) {
    Sounds().PlayEft(SoundNameDefine::GetCoins);
    // OpenBox has a Cd of 0 and may repeat at once; GetCoins has 1000 and is refused until the
    // frame of 0.11 s has passed. That leaves four clips out of five calls.
    Sounds().PlayEft(SoundNameDefine::OpenBox);
    Sounds().PlayEft(SoundNameDefine::GetCoins);   // 0.1 s have not passed
    Sounds().PlayEft(SoundNameDefine::OpenBox);
    loop.Frame(0.11);
    Sounds().PlayEft(SoundNameDefine::GetCoins);
    EXPECT_EQ(Played(),
              (std::vector<std::string>{"Sound/GetCoins", "Sound/OpenBox", "Sound/OpenBox", "Sound/GetCoins"}));
    // An unknown name starts nothing, so the count stays at four.
    Sounds().Play("Nothing");
    EXPECT_EQ(Played().size(), 4u);
}

TEST_F(SoundTest, ThePlayerSwitchesMusicAndEffectsOff) {
    // The first value switches music, the second effects; with effects off, neither a skill nor a
    // button is heard.
    Sounds().SetActive(true, false);
    Sounds().PlaySkill("Slash");
    engine::UiRoot::Get().PlaySound("");
    EXPECT_EQ(Played().size(), 0u);
    Sounds().SetActive(false, true);
    engine::UiRoot::Get().PlaySound("");
    Sounds().PlaySkill("Slash");
    Sounds().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    EXPECT_EQ(Played(), (std::vector<std::string>{"Sound/ClickTheButton", "Sound/Slash", "Sound/M_Harbour"}));
    // Music that is switched off is started all the same, so it counts as playing and appears in
    // the list.
    EXPECT_TRUE(Audio::IsPlaying(SoundLayer::Music));   // in silence
}

TEST_F(SoundTest, MusicPausesAndAnEffectCanWait) {
    Sounds().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    Sounds().PauseBgm();
    EXPECT_FALSE(Audio::IsPlaying(SoundLayer::Music));
    Sounds().UnPauseBgm();
    EXPECT_TRUE(Audio::IsPlaying(SoundLayer::Music));

    Sounds().PlayEftDely(SoundNameDefine::OpenBox, 250);
    // Two frames make 0.2 s, too early for a delay of 250 ms; two more make 0.4 s, and the effect
    // has started.
    for (int i = 0; i < 2; ++i) loop.Frame(0.1);
    EXPECT_EQ(Played().back(), "Sound/M_Harbour");
    for (int i = 0; i < 2; ++i) loop.Frame(0.1);
    EXPECT_EQ(Played().back(), "Sound/OpenBox");
}

TEST_F(SoundTest, TheHarboursMusicGoesOnWhereItWas) {
    Sounds().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    // Twenty frames of 0.1 s bring the music to 2 s, where StopBgm leaves it.
    for (int i = 0; i < 20; ++i) loop.Frame(0.1);
    Sounds().StopBgm();
    EXPECT_FALSE(Audio::IsPlaying(SoundLayer::Music));
    Sounds().PlayBgm(SoundNameDefine::BattleVictory, false);
    EXPECT_EQ(Audio::Position(SoundLayer::Music), 0);
    for (int i = 0; i < 5; ++i) loop.Frame(0.1);
    Sounds().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    // The half second of the victory music does not count: the harbour's music resumes at 2 s, not
    // at 0 or 2.5. The tolerance covers the rounding of the added frames.
    EXPECT_NEAR(Audio::Position(SoundLayer::Music), 2, 0.001);
}

TEST_F(SoundTest, MusicCallsBackWhenItIsOver) {
    bool isOver = false;
    const auto callback = [&] { isOver = true; };
    Sounds().PlayBgm(SoundNameDefine::BattleVictory, callback);
    // Cut to whole seconds, after which the callback is due. For a clip of 4.6 s that is 4.
    const int seconds = int(Audio::ClipLength("Sound/M_Victory"));
    EXPECT_GE(seconds, 1);
    // Puts the checks half a frame away from the due time, so rounding cannot decide them. With 4
    // seconds, 39 more frames reach 3.95 s, not over yet, and the next one 4.05 s.
    loop.Frame(0.05);
    for (int i = 0; i < seconds * 10 - 1; ++i) loop.Frame(0.1);
    EXPECT_FALSE(isOver);
    loop.Frame(0.1);
    EXPECT_TRUE(isOver);
}

TEST(SoundTable, HasEverySound) {
    TestTables tables;
    for (const SoundNameDefine sound : engine::ValuesOf<SoundNameDefine>())
        EXPECT_TRUE(tables.GetTableData<SoundTableCfg>(engine::NameOf(sound))) << engine::NameOf(sound);
}

// A name that the table or the folder lacks is only a line in the log, so nobody would notice the silence.
TEST(SoundTable, HasWhatTheCodeAndTheEffectsPlay) {
    TestTables tables;
    engine::Assets::SetFolder(BuildSettings::OfThisBuild().ContentFolder());
    Audio::Start(true);
    const auto expectClip = [](const std::string& name, const SourceFile& file) {
        // A clip with a length above zero is taken as present.
        EXPECT_GT(Audio::ClipLength("Sound/" + name), 0) << name << " in " << file.Path;
    };
    const auto forEach = [](const std::string& text, const std::regex& pattern, const auto& action) {
        // The matches point into text, which must live until the loop ends.
        for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match) action(*match);
    };
    int names = 0;
    // The arguments may run over several lines, up to the first ");". The second pattern contains
    // a bracket followed by a quote, which would end a plain raw string, hence the delimiter re.
    const std::regex call(R"(SoundManager::Ins\(\)\.(Play|PlaySkill)\(([^;]*)\);)"), literal(R"re("(\w+)")re");
    for (const SourceFile& file : SourceFiles({"src"}, {".cpp"}))
        forEach(file.Text, call, [&](const std::smatch& played) {
            // Takes every literal among the arguments, so a call that chooses between two names
            // has both checked.
            forEach(played[2], literal, [&](const std::smatch& name) {
                ++names;
                // A skill names its clip directly, while Play goes through the table to the clip's
                // name.
                if (played[1] == "PlaySkill") return expectClip(name[1], file);
                const auto* row = tables.GetTableData<SoundTableCfg>(name[1].str());
                // Ends only this lambda, so the remaining names are still checked.
                ASSERT_TRUE(row) << name[1] << " in " << file.Path;
                expectClip(std::string(row->Name), file);
            });
        });
    const std::regex feedback(R"re("Kind": "Sound", "Sound": "(\w+)")re");
    for (const SourceFile& file : SourceFiles({"content/effects", "content/maps"}, {".json"}))
        forEach(file.Text, feedback, [&](const std::smatch& played) {
            ++names;
            expectClip(played[1], file);
        });
    // Should the patterns stop matching the code or the files, the loops would check nothing and
    // pass; this makes the test fail then.
    EXPECT_GT(names, 40);
}
