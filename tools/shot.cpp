// Draws pictures of windows. tools/shot builds and starts it, and documents the options.
#include "engine/text/Parse.h"
#include "engine/ui/package/UiPackage.h"
#include "tools/windows/Sheets.h"
#include "tools/windows/WindowStage.h"
#include "tools/windows/WindowSurvey.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

using namespace engine;
using game::LanguageEnum;

namespace {

// The meaning of State depends on What: a state for a window, a number for a template or scene,
// and a list of words for the pictures. File is a folder if What is "all" and it ends with a
// slash.
struct Wishes {
    std::string What, File, State;
    LanguageEnum Language = LanguageEnum::English;
    int Width = 1080, Height = 1920;
};

// The codes must match exactly, in lower case. Any other text ends the run with a message instead
// of falling back to English.
LanguageEnum ReadLanguage(const std::string& text) {
    static constexpr std::pair<const char*, LanguageEnum> languages[] = {{"en", LanguageEnum::English},
                                                                         {"zh", LanguageEnum::Chinese},
                                                                         {"th", LanguageEnum::Thai},
                                                                         {"id", LanguageEnum::Indonesian}};
    for (const auto& [code, language] : languages)
        if (text == code) return language;
    throw std::runtime_error("expected en, zh, th or id, not \"" + text + "\"");
}

// Options may stand before, between or after the plain words. The first plain word is What and the
// next one File.
Wishes ReadArguments(const std::vector<std::string>& arguments) {
    Wishes wishes;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        const bool isOption = word.starts_with("--");
        // This test comes before any value is read, so that ++i below stays inside the list. It
        // also covers an unknown option in the last place.
        if (isOption && i + 1 == arguments.size()) throw std::runtime_error(word + " needs a value");
        if (word == "--lang") {
            wishes.Language = ReadLanguage(arguments[++i]);
        } else if (word == "--state") {
            wishes.State = arguments[++i];
        } else if (word == "--size") {
            const std::string& size = arguments[++i];
            // 1080x2340 is cut at index 4 into 1080 and 2340. Without an x the cut falls on the
            // last character, which leaves no text for the height.
            const size_t cross = std::min(size.find('x'), size.size() - 1);
            const auto width = ParseInt(size.substr(0, cross)), height = ParseInt(size.substr(cross + 1));
            // Both sides must be numbers of at least 100, so 1080x99 is refused.
            if (!width || !height || *width < 100 || *height < 100)
                throw std::runtime_error("expected a size such as 1080x2340, not \"" + size + "\"");
            wishes.Width = *width, wishes.Height = *height;
        } else if (isOption) {
            throw std::runtime_error("unknown option " + word);
        } else if (wishes.What.empty()) {
            wishes.What = word;
        } else {
            wishes.File = word;
        }
    }
    // File is filled only after What, so this one test finds either of them missing.
    if (wishes.File.empty()) throw std::runtime_error("expected a window and a file for its picture");
    return wishes;
}

// Tries the name as a template or scene first and as a window after that. The picture is saved
// even when there are complaints, so that they can be looked at, but the exit code is then 1.
int ShowOne(const Wishes& wishes) {
    tools::WindowStage stage(wishes.Language, wishes.Width, wishes.Height);
    // A State that is missing or not a number counts as 1 here.
    const bool isScene = stage.ShowObjects(wishes.What, ParseDouble(wishes.State).value_or(1));
    // A window is named Package/Component, with one slash at most. A name with two or more can
    // only have meant a template or scene, so it is refused before a window is looked for.
    if (!isScene && std::ranges::count(wishes.What, '/') > 1)
        throw std::runtime_error("there is no template or scene " + wishes.What);
    // The window stays null for a scene, and Complaints is called with that null as well.
    const UiComponent* window = isScene ? nullptr : stage.Show(wishes.What, wishes.State);
    const auto complaints = tools::Complaints(stage, window);
    for (const std::string& complaint : complaints) fmt::print("{}\n", complaint);
    const bool isShown = isScene || window;
    if (isShown) SavePng(stage.Picture(), wishes.File);
    return isShown && complaints.empty() ? 0 : 1;
}

// Looks for faults in every language, but puts only the pictures of the chosen one on the sheet.
// The sheet is saved whether or not faults were found.
int ShowAll(const Wishes& wishes) {
    tools::WindowSheet sheet;
    tools::WindowSurvey survey(wishes.Width, wishes.Height);
    size_t faults = 0;
    for (const LanguageEnum language : ValuesOf<LanguageEnum>()) {
        const auto addPicture = [&](const std::string& name, const tools::WindowStage& stage) {
            // The survey calls this for its samples in each language, and skipping the others here
            // saves drawing pictures that nobody asked for.
            if (language == wishes.Language) sheet.Add(name, stage.Picture());
        };
        for (const std::string& fault : survey.Run(language, wishes.State, addPicture)) {
            fmt::print("{}\n", fault);
            ++faults;
        }
    }
    sheet.Save(wishes.File);
    fmt::print("{} faults\n", faults);
    return faults == 0 ? 0 : 1;
}

// Saves a picture of each sample in the folder, at half size and in one language only.
int ShowEach(const Wishes& wishes) {
    // The slash at the end of File, which main has tested, lets the name of a sample be appended
    // directly below.
    std::filesystem::create_directories(wishes.File);
    const auto save = [&](std::string name, const tools::WindowStage& stage) {
        // The name is taken by value because it is changed here: "Bag full" is saved as
        // Bag-full.png.
        std::ranges::replace(name, ' ', '-');
        SavePng(stage.Picture().Resized(wishes.Width / 2, wishes.Height / 2), wishes.File + name + ".png");
    };
    const auto faults = tools::WindowSurvey(wishes.Width, wishes.Height).Run(wishes.Language, wishes.State, save);
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
    return faults.empty() ? 0 : 1;
}

// The stage is not drawn itself. It is set up before UiPackage is asked for its pictures, and must
// stay in front of that call.
int ShowPictures(const Wishes& wishes) {
    const tools::WindowStage stage(wishes.Language);
    const std::vector<std::string_view> parts = SplitWords(wishes.State);
    SavePng(tools::DrawPictureSheet(UiPackage::Pictures(), {parts.begin(), parts.end()}), wishes.File);
    return 0;
}

}   // namespace

// The exit code 1 means that something is wrong with what was drawn, and 2 that the arguments or
// the run itself failed.
int main(int count, char** arguments) {
    try {
        const Wishes wishes = ReadArguments({arguments + 1, arguments + count});
        // "all" and "pictures" are reserved words for What. Everything else is taken as the name
        // of one thing to show.
        if (wishes.What == "all") return wishes.File.ends_with('/') ? ShowEach(wishes) : ShowAll(wishes);
        return wishes.What == "pictures" ? ShowPictures(wishes) : ShowOne(wishes);
    } catch (const std::exception& error) {
        fmt::print("{}\n", error.what());   // the log goes elsewhere
        return 2;
    }
}
