/*
 * Shows the sample windows in several languages and screen shapes and reports what the survey
 * finds wrong with them. A second check opens each sample on a stage and presses Escape until no
 * close button is left in the tree under the UI root.
 */
#include "engine/input/Input.h"
#include "engine/ui/UiRoot.h"
#include "tools/windows/WindowSamples.h"
#include "tools/windows/WindowSurvey.h"

#include <gtest/gtest.h>

using game::LanguageEnum;

namespace {

void ExpectNoFaults(std::initializer_list<LanguageEnum> languages, int height) {
    tools::WindowSurvey survey(1080, height);
    for (const LanguageEnum language : languages)
        for (const std::string& fault : survey.Run(language)) ADD_FAILURE() << fault;
}

bool HasCloseButton(const engine::UiComponent& part) {
    if (part.Origin() == "Common/CloseButton" || part.Origin() == "Common/BackButton" || part.Title() == "Cancel")
        return true;
    // The search goes depth first and skips hidden children with all they hold, so a close button
    // in a hidden part doesn't count. The part passed in is not itself tested for being shown.
    for (int i = 0; i < part.ChildCount(); ++i) {
        const auto* child = dynamic_cast<const engine::UiComponent*>(part.ChildAt(i));
        if (child && child->IsShown() && HasCloseButton(*child)) return true;
    }
    return false;
}

}   // namespace

// `tools/shot all sheet.png` runs the same checks and shows the windows. The languages share the three screen shapes.
TEST(AllWindows, AreSoundAndTranslatedInEnglishAndThai) {
    ExpectNoFaults({LanguageEnum::English, LanguageEnum::Thai}, 1920);
}
TEST(AllWindows, AreSoundInChineseOnALongPhone) { ExpectNoFaults({LanguageEnum::Chinese}, 2340); }
TEST(AllWindows, AreSoundInIndonesianOnATablet) { ExpectNoFaults({LanguageEnum::Indonesian}, 1440); }

// The test knows close buttons by their look, and Escape by their names.
TEST(AllWindows, EscapeLeadsBackToTheCityFromEveryOneWithACloseButton) {
    tools::WindowStage stage(LanguageEnum::English);
    const auto isCloseButtonShown = [] { return HasCloseButton(engine::UiRoot::Get()); };
    int closed = 0;
    for (const tools::WindowSample& sample : tools::AllWindowSamples()) {
        stage.Show(sample.Window + "Presenter", sample.State);
        closed += isCloseButtonShown();
        // One Escape may uncover another window with a close button, so up to five presses are
        // allowed. Each is a full key down and up, followed by half a second for the window to go.
        for (int presses = 0; presses < 5 && isCloseButtonShown(); ++presses) {
            for (const auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp})
                engine::Input::Feed({.What = kind, .Button = engine::Key::Escape});
            stage.Play(0.5);
        }
        EXPECT_FALSE(isCloseButtonShown()) << sample.Window << " " << sample.State;
        stage.Clear();
    }
    // Guards the loop itself: if close buttons were no longer recognised, the check above would
    // pass without testing anything.
    EXPECT_GT(closed, 80);
}
