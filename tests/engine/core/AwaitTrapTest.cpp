#include "support/Sources.h"

#include <gtest/gtest.h>

#include <regex>
#include <string>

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

// Whether the keyword at this offset is directly in the body of a lambda that captures something.
bool IsInCapturingLambda(const std::string& code, size_t offset) {
    // The return type is always spelled out, since a coroutine can't deduce it.
    static const std::regex lambdaHead(R"(\[([^\[\]]*)\]\s*\([^{};]*\)\s*(mutable\s*)?->\s*[\w:]*Task<[^{};]*>\s*$)");
    int depth = 0;
    for (size_t i = offset; i-- > 0;) {
        if (code[i] == '}') ++depth;
        if (code[i] != '{' || depth-- > 0) continue;
        depth = 0;
        const size_t start = code.find_last_of(";{}", i - 1) + 1;
        const std::string head = code.substr(start, i - start);
        std::smatch match;
        if (head.find("->") != std::string::npos && std::regex_search(head, match, lambdaHead))
            return match.length(1) > 0;
    }
    return false;
}

std::vector<std::string> TrapsIn(const SourceFile& file) {
    std::vector<std::string> traps;
    const std::string code = CodeOf(file.Text);
    for (size_t at = 0; (at = code.find("co_await ", at)) != std::string::npos; ++at) {
        if (const char* trap = AwaitPlace(code, at).Trap())
            traps.push_back(file.PlaceOf(at) + ": " + trap + ": give the part a name in a line of its own");
        if (IsInCapturingLambda(code, at))
            traps.push_back(file.PlaceOf(at) +
                            ": the captures of this lambda die at its first wait: pass them as parameters");
    }
    return traps;
}

}   // namespace

// g++ 12 silently miscompiles some awaits: it waits twice, or destroys a temporary twice.
TEST(AwaitTrapTest, SourcesAvoidWhatTheCompilerGetsWrong) {
    for (const SourceFile& file : SourceFiles({"src", "tests", "server", "tools"}))
        for (const std::string& trap : TrapsIn(file)) ADD_FAILURE() << trap;
}

TEST(AwaitTrapTest, FindsCapturingCoroutines) {
    EXPECT_EQ(TrapsIn({"", "void F() { G([this](int a) -> Task<> { for (;;) { co_await H(); } }); }"}).size(), 1u);
    EXPECT_EQ(
        TrapsIn({"", "void F() { G([](int a) -> engine::Task<int> { co_await H([a] { return a; }); }); }"}).size(), 0u);
}

// std::function<void()> also takes a function that returns a Task, and drops it.
TEST(AwaitTrapTest, CallbacksAreOfTheTypeThatRefusesTasks) {
    for (const SourceFile& file : SourceFiles({"src"})) {
        const size_t place = CodeOf(file.Text).find("std::function<void(");
        const bool isAllowed = file.Path.ends_with("core/Callback.h") || file.Path.ends_with("value/Value.h");
        if (place != std::string::npos && !isAllowed) ADD_FAILURE() << file.PlaceOf(place) << ": use engine::Callback";
    }
}
