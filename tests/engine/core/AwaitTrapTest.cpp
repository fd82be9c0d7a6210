#include "engine/storage/Files.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <string>

using namespace engine;

namespace {

// Texts and comments become blanks, so that places keep their line.
std::string CodeOf(std::string text) {
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        const bool isComment = text.compare(i, 2, "//") == 0;
        if (!isComment && c != '"' && c != '\'') continue;
        while (++i < text.size() && text[i] != '\n' && (isComment || text[i] != c)) {
            if (text[i] == '\\') text[i++] = ' ';
            text[i] = ' ';
        }
    }
    return text;
}

// The statement up to the co_await at this place, and from there on. Parentheses that are closed again, and whatever
// stands in them, are left out of the first.
struct AwaitPlace {
    std::string before, after;

    AwaitPlace(const std::string& code, size_t place) {
        int closed = 0;
        for (size_t i = place; i-- > 0;) {
            const char c = code[i];
            if (closed == 0 && (c == ';' || c == '{' || c == '}')) break;
            if (c == ')') ++closed;
            if (closed == 0) before.insert(before.begin(), c);
            if (c == '(' && closed > 0) --closed;
        }
        after = code.substr(place, code.find(';', place) - place);
    }

    const char* Trap() const {
        static const std::regex condition(R"(\b(if|while|switch)\s*\((?![^(]*\s=\s))");
        static const std::regex aggregate(R"(^co_await [^{]*[\w(,]\s*\{[^}])");
        if (std::regex_search(before, condition)) return "co_await in a condition";
        if ((before + after).find('?') != std::string::npos) return "co_await in one statement with ?:";
        if (after.find('[') == std::string::npos && std::regex_search(after, aggregate)) return "co_await of a {…}";
        return nullptr;
    }
};

}   // namespace

// What g++ 12 compiles wrongly without a word: it waits twice, or destroys twice what such a statement makes.
TEST(AwaitTrapTest, SourcesAvoidWhatTheCompilerGetsWrong) {
    for (const char* folder : {"src", "tests", "server", "tools"}) {
        if (!std::filesystem::exists(folder)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string extension = entry.path().extension();
            if (extension != ".cpp" && extension != ".h") continue;
            const std::string code = CodeOf(*ReadFile(entry.path()));
            for (size_t at = 0; (at = code.find("co_await ", at)) != std::string::npos; ++at) {
                const char* trap = AwaitPlace(code, at).Trap();
                if (!trap) continue;
                const auto line = std::count(code.begin(), code.begin() + ptrdiff_t(at), '\n') + 1;
                ADD_FAILURE() << entry.path().string() << ':' << line << ": " << trap
                              << ": give the part a name in a line of its own";
            }
        }
    }
}
