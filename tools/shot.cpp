// Pictures of windows; tools/shot builds and starts it, and tells how.
#include "engine/text/Parse.h"
#include "engine/ui/PackageText.h"
#include "engine/ui/UiPackage.h"
#include "tools/windows/Sheets.h"
#include "tools/windows/WindowCheck.h"
#include "tools/windows/WindowStage.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>
#include <stdexcept>

using namespace engine;
using game::LanguageEnum;

namespace {

struct Wishes {
    std::string What, File, State;
    LanguageEnum Language = LanguageEnum::English;
    int Width = 1080, Height = 1920;
};

LanguageEnum ReadLanguage(const std::string& text) {
    static constexpr std::pair<const char*, LanguageEnum> languages[] = {{"en", LanguageEnum::English},
                                                                         {"zh", LanguageEnum::Chinese},
                                                                         {"th", LanguageEnum::Thai},
                                                                         {"id", LanguageEnum::Indonesian}};
    for (const auto& [code, language] : languages)
        if (text == code) return language;
    throw std::runtime_error("expected en, zh, th or id, not \"" + text + "\"");
}

Wishes ReadArguments(const std::vector<std::string>& arguments) {
    Wishes wishes;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        const bool isOption = word.starts_with("--");
        if (isOption && i + 1 == arguments.size()) throw std::runtime_error(word + " needs a value");
        if (word == "--lang") {
            wishes.Language = ReadLanguage(arguments[++i]);
        } else if (word == "--state") {
            wishes.State = arguments[++i];
        } else if (word == "--size") {
            const std::string& size = arguments[++i];
            const size_t cross = std::min(size.find('x'), size.size() - 1);
            const auto width = ParseInt(size.substr(0, cross)), height = ParseInt(size.substr(cross + 1));
            if (!width || !height || *width < 100 || *height < 100)
                throw std::runtime_error("expected a size such as 1080x2340, not \"" + size + "\"");
            wishes.Width = *width, wishes.Height = *height;
        } else if (isOption) {
            throw std::runtime_error("can't understand " + word);
        } else if (wishes.What.empty()) {
            wishes.What = word;
        } else {
            wishes.File = word;
        }
    }
    if (wishes.File.empty()) throw std::runtime_error("expected a window and a file for its picture");
    return wishes;
}

// What is wrong with the window that was just shown, the log's complaints included.
std::vector<std::string> Complaints(tools::WindowStage& stage, const UiComponent* window) {
    std::vector<std::string> all;
    for (const std::string& line : stage.TakeLog()) all.push_back(line.substr(0, line.find('\n')));
    if (window)
        for (std::string& fault : tools::FindFaults(*window)) all.push_back(std::move(fault));
    return all;
}

int ShowOne(const Wishes& wishes) {
    tools::WindowStage stage(wishes.Language, wishes.Width, wishes.Height);
    const bool isScene = stage.ShowObjects(wishes.What, ParseDouble(wishes.State).value_or(1));
    const UiComponent* window = isScene ? nullptr : stage.Show(wishes.What, wishes.State);
    const auto complaints = Complaints(stage, window);
    for (const std::string& complaint : complaints) fmt::print("{}\n", complaint);
    const bool isShown = isScene || window;
    if (isShown) SavePng(stage.Picture(), wishes.File);
    return isShown && complaints.empty() ? 0 : 1;
}

// Words that a Thai player sees in English.
class TranslationCheck {
public:
    std::vector<std::string> Add(const std::string& window, LanguageEnum language, const UiComponent& shown) {
        std::vector<std::string> faults;
        const std::map<std::string, std::string> texts = tools::ShownTexts(shown);
        if (language == LanguageEnum::English) _english[window] = texts;
        if (language != LanguageEnum::Thai) return faults;
        for (const auto& [path, text] : texts) {
            const auto same = _english[window].find(path);
            if (same != _english[window].end() && same->second == text && HasWord(text))
                faults.push_back(fmt::format("{}: not translated: \"{}\"", path, text));
        }
        return faults;
    }

private:
    static bool HasWord(std::string_view text) {
        int letters = 0;
        return std::ranges::any_of(text,
                                   [&](char c) { return (letters = c >= 'a' && c <= 'z' ? letters + 1 : 0) == 3; });
    }

    std::map<std::string, std::map<std::string, std::string>> _english;   // by window and part
};

class AllWindows {
public:
    explicit AllWindows(const Wishes& wishes) : _wishes(wishes) {}

    int Show() {
        for (const LanguageEnum language : ValuesOf<LanguageEnum>()) Show(language);
        _sheet.Save(_wishes.File);
        fmt::print("{} faults\n", _faults);
        return _faults == 0 ? 0 : 1;
    }

private:
    void Show(LanguageEnum language) {
        tools::WindowStage stage(language, _wishes.Width, _wishes.Height);
        std::set<std::string> opened;   // by a presenter, so that the bare package shows nothing new
        for (const std::string& name : tools::AllWindows()) {
            const size_t slash = name.find("/Main");
            if (slash != std::string::npos && opened.contains(name.substr(0, slash) + "_Win")) continue;
            const UiComponent* window = stage.Show(name);
            Report(name, language, Complaints(stage, window));
            if (window) {
                opened.insert(window->Name());
                if (name.ends_with("Presenter")) Report(name, language, _translations.Add(name, language, *window));
                if (language == _wishes.Language) _sheet.Add(name, stage.Picture());
            }
            stage.Clear();
        }
    }

    void Report(const std::string& window, LanguageEnum language, const std::vector<std::string>& faults) {
        for (const std::string& fault : faults) fmt::print("{} [{}] {}\n", window, NameOf(language), fault);
        _faults += faults.size();
    }

    const Wishes& _wishes;
    tools::WindowSheet _sheet;
    TranslationCheck _translations;
    size_t _faults = 0;
};

int ShowPictures(const Wishes& wishes) {
    const tools::WindowStage stage(wishes.Language);
    SavePng(tools::DrawPictureSheet(UiPackage::Pictures(), SplitText(wishes.State, ' ')), wishes.File);
    return 0;
}

}   // namespace

int main(int count, char** arguments) {
    try {
        const Wishes wishes = ReadArguments({arguments + 1, arguments + count});
        if (wishes.What == "all") return AllWindows(wishes).Show();
        return wishes.What == "pictures" ? ShowPictures(wishes) : ShowOne(wishes);
    } catch (const std::exception& error) {
        fmt::print("{}\n", error.what());   // the log goes elsewhere
        return 2;
    }
}
