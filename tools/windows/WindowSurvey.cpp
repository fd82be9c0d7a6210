/*
 * Opens the samples one after the other on a single stage and gathers what is wrong as lines of
 * text. Run first reports registered windows without a sample, then shows, checks and clears each
 * sample that passes the filter. The shown texts of an English run are kept in the survey, so a
 * Thai run on the same object can find those that did not change.
 */
#include "tools/windows/WindowSurvey.h"

#include "framework/ui/UIManager.h"
#include "tools/windows/WindowCheck.h"
#include "tools/windows/WindowSamples.h"

#include <algorithm>

namespace tools {

using game::LanguageEnum;

namespace {

// These are shown before the texts have been loaded.
constexpr std::string_view englishOnly[] = {"NetworkPromptWin", "Loading", "GM", "KitTestSuite"};

// Whether three small Latin letters follow each other outside of mark-up.
bool HasWord(std::string_view text) {
    // "Lv.5 max" has a word, through "max"; "Lv.5" has none, and neither has
    // "[color=red]5[/color]", as letters count only at depth 0. Anything but a small Latin letter
    // starts the count again.
    int letters = 0, depth = 0;
    return std::ranges::any_of(text, [&](char c) {
        depth += (c == '[' || c == '<') - (c == ']' || c == '>');
        letters = depth == 0 && c >= 'a' && c <= 'z' ? letters + 1 : 0;
        return letters == 3;
    });
}

}   // namespace

// Empties the stage's log, so it has to be called after each step whose messages are to go under
// that step's name. Of a message with several lines only the first is kept. A null window leaves
// just the log.
std::vector<std::string> Complaints(WindowStage& stage, const engine::UiComponent* window) {
    std::vector<std::string> all;
    for (const std::string& line : stage.TakeLog()) all.push_back(line.substr(0, line.find('\n')));
    if (window)
        for (std::string& fault : FindFaults(*window)) all.push_back(std::move(fault));
    return all;
}

std::vector<std::string> WindowSurvey::Run(LanguageEnum language, std::string_view filter, const OnShown& onShown) {
    std::vector<std::string> faults;
    const auto report = [&](const std::string& name, const std::vector<std::string>& found) {
        for (const std::string& fault : found) faults.push_back(fmt::format("{} [{}] {}", name, language, fault));
    };
    WindowStage stage(language, _width, _height);
    const std::vector<WindowSample> samples = AllWindowSamples();
    for (const std::string& window : game::UIManager::WindowNames())
        if (std::ranges::find(samples, window, &WindowSample::Window) == samples.end())
            report(window, {"has no sample in tools/windows/samples"});

    for (const WindowSample& sample : samples) {
        // An empty filter is found in every name, so it lets all samples through.
        if (sample.Window.find(filter) == std::string::npos) continue;
        const std::string name = sample.State.empty() ? sample.Window : sample.Window + " " + sample.State;
        const engine::UiComponent* window = stage.Show(sample.Window + "Presenter", sample.State);
        report(name, Complaints(stage, window));
        if (window) {
            if (!std::ranges::count(englishOnly, sample.Window)) report(name, Untranslated(name, language, *window));
            // Called before Clear, while the window can still be pictured.
            if (onShown) onShown(name, stage);
        }
        stage.Clear();
        // What the closing logs is put down to this sample and not to the next.
        report(name, Complaints(stage, nullptr));
    }
    return faults;
}

std::vector<std::string> WindowSurvey::Untranslated(const std::string& name, LanguageEnum language,
                                                    const engine::UiComponent& window) {
    std::vector<std::string> faults;
    if (language == LanguageEnum::English) _english[name] = ShownTexts(window);
    if (language != LanguageEnum::Thai) return faults;
    // Without an English run before, the lookup gives an empty text. That equals only an empty
    // text, which has no word, so nothing is reported.
    for (const auto& [path, text] : ShownTexts(window))
        if (_english[name][path] == text && HasWord(text) && !path.ends_with("uid") && !path.ends_with("title_lang"))
            faults.push_back(fmt::format("{}: not translated: \"{}\"", path, text));
    return faults;
}

}   // namespace tools
