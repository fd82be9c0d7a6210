#include "tools/windows/WindowSurvey.h"

#include <gtest/gtest.h>

using game::LanguageEnum;

namespace {

void ExpectNoFaults(std::initializer_list<LanguageEnum> languages, int height) {
    tools::WindowSurvey survey(1080, height);
    for (const LanguageEnum language : languages)
        for (const std::string& fault : survey.Run(language)) ADD_FAILURE() << fault;
}

}   // namespace

// `tools/shot all sheet.png` runs the same checks and shows the windows. The languages share the three screen shapes.
TEST(AllWindows, AreSoundAndTranslatedInEnglishAndThai) {
    ExpectNoFaults({LanguageEnum::English, LanguageEnum::Thai}, 1920);
}
TEST(AllWindows, AreSoundInChineseOnALongPhone) { ExpectNoFaults({LanguageEnum::Chinese}, 2340); }
TEST(AllWindows, AreSoundInIndonesianOnATablet) { ExpectNoFaults({LanguageEnum::Indonesian}, 1440); }
