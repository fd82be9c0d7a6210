/*
 * Plays a text of input steps by feeding events to Input. The whole script is read and checked
 * before the first step plays, so a malformed line throws before anything is fed. PlayAll then
 * awaits one line after the other, and Play turns each into events or waiting. Taps, drags and key
 * presses let frames pass between their events, so the program sees them unfold over time.
 */
#include "engine/input/InputScript.h"

#include "engine/app/App.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Wait.h"
#include "engine/input/Input.h"
#include "engine/text/Parse.h"

#include <stdexcept>
#include <vector>

namespace engine {
namespace {

using Kind = InputEvent::Kind;

constexpr double usualPatience = 10;

PerRun<FindTapTarget> tapTargets;

struct Line {
    std::string word, rest;
    std::vector<float> numbers;   // at the start of the rest
};

// Stops at the first word that isn't a number: "540 960" gives two numbers, "CityWin/com_avator"
// none. That is how the two kinds of tap are told apart.
std::vector<float> ReadNumbers(std::string_view text) {
    std::vector<float> numbers;
    for (const std::string_view word : SplitWords(text)) {
        const std::optional<float> number = ParseFloat(word);
        if (!number) break;
        numbers.push_back(*number);
    }
    return numbers;
}

Line ReadLine(const std::string& text) {
    const size_t gap = text.find(' ');
    Line line{text.substr(0, gap), gap == std::string::npos ? "" : text.substr(gap + 1), {}};
    line.numbers = ReadNumbers(line.rest);
    return line;
}

// Play and PlayAll index the numbers and dereference FindKey without checks of their own, so a new
// step needs its rule here as well.
bool IsWellFormed(const Line& line) {
    const size_t numbers = line.numbers.size();
    if (line.word == "wait" || line.word == "wheel" || line.word == "patience") return numbers == 1;
    if (line.word == "tap") return numbers == 2 || (numbers == 0 && !line.rest.empty());
    if (line.word == "drag") return numbers == 5;
    if (line.word == "key") return FindKey(line.rest).has_value();
    if (line.word == "text") return !line.rest.empty();
    return line.word == "quit" && line.rest.empty();
}

std::vector<Line> ReadScript(std::string_view script) {
    std::vector<Line> lines;
    int number = 0;
    while (!script.empty()) {
        // The last line may lack its line break: find then gives npos, and both calls of min keep
        // the cut within the script.
        const size_t end = std::min(script.find('\n'), script.size());
        std::string text(script.substr(0, end));
        script.remove_prefix(std::min(end + 1, script.size()));
        ++number;
        // On a blank line find_last_not_of gives npos, and npos + 1 is 0, so the whole line is
        // erased and skipped below. The number has already gone up by then, which keeps the line
        // numbers in errors right.
        text.erase(text.find_last_not_of(" \r\t") + 1);
        text.erase(0, text.find_first_not_of(" \t"));
        if (text.empty() || text.starts_with('#')) continue;
        lines.push_back(ReadLine(text));
        if (!IsWellFormed(lines.back()))
            throw std::runtime_error("input script, line " + std::to_string(number) + ": can't play \"" + text + '"');
    }
    return lines;
}

// Converts pixels of the picture, y down, to those of the pointer, y up.
Vector2 FromPicture(float x, float y) { return {x, float(Screen::Height()) - y}; }

Task<> TapByName(std::string name, double patience) {
    const double last = Clock::UnscaledTime() + patience;
    std::optional<Vector2> place;
    // The place is looked up before the time is compared, so a target that appears just as the
    // patience runs out is still tapped.
    co_await Until([&] {
        if (*tapTargets) place = (*tapTargets)(name);
        return place || Clock::UnscaledTime() > last;
    });
    if (place) {
        co_await TapAt(*place);
        co_return;
    }
    Log(LogLevel::Error, "input script: nothing to tap at ", name);
    App::Quit(1);
}

Task<> Type(Key key) {
    Input::Feed({.What = Kind::KeyDown, .Button = key});
    // Keys aren't held back as pointers are: without this frame between them, both events would be
    // taken at once and the key would never count as held.
    co_await NextFrame();
    Input::Feed({.What = Kind::KeyUp, .Button = key});
    co_await NextFrame();
}

// Takes the line by value, because the coroutine needs it after the first wait; n refers to that
// copy.
Task<> Play(Line line, double patience) {
    const std::vector<float>& n = line.numbers;
    if (line.word == "wait") {
        co_await DelayReal(double(n[0]) * 1000);
    } else if (line.word == "tap" && n.empty()) {
        co_await TapByName(line.rest, patience);
    } else if (line.word == "tap") {
        co_await TapAt(FromPicture(n[0], n[1]));
    } else if (line.word == "drag") {
        co_await DragTo(FromPicture(n[0], n[1]), FromPicture(n[2], n[3]), double(n[4]));
    } else if (line.word == "wheel") {
        Input::Feed({.What = Kind::Wheel, .Notches = n[0]});
    } else if (line.word == "key") {
        co_await Type(*FindKey(line.rest));
    } else if (line.word == "text") {
        Input::Feed({.What = Kind::Text, .Letters = line.rest});
    } else {
        App::Quit();
    }
}

Task<> PlayAll(std::vector<Line> lines) {
    // A "patience" line applies to all lines after it, until the next one.
    for (double patience = usualPatience; const Line& line : lines) {
        // Ends the script after "quit" or a tap that found nothing, instead of playing the
        // remaining lines.
        if (App::IsQuitting()) co_return;
        if (line.word == "patience")
            patience = line.numbers[0];
        else
            co_await Play(line, patience);
    }
}

}   // namespace

// Not a coroutine itself: the script is read during the call, so a malformed one throws to the
// caller and not at the first await.
Task<> PlayInputScript(std::string script) { return PlayAll(ReadScript(script)); }

void SetTapTargets(FindTapTarget find) { *tapTargets = std::move(find); }

Task<> TapAt(Vector2 position) {
    // No pointer id is given, so it is 0: scripts act as a finger, not as the mouse, and show up
    // in Touches.
    Input::Feed({.What = Kind::Down, .Position = position});
    co_await NextFrame();
    Input::Feed({.What = Kind::Up, .Position = position});
    co_await NextFrame();
}

Task<> DragTo(Vector2 from, Vector2 to, double seconds) {
    Input::Feed({.What = Kind::Down, .Position = from});
    const double start = Clock::UnscaledTime();
    // With 0 seconds the loop is skipped, so nothing is divided by zero, and the drag jumps to its
    // end.
    for (double passed = 0; passed < seconds; passed = Clock::UnscaledTime() - start) {
        Input::Feed({.What = Kind::Move, .Position = Lerp(from, to, float(passed / seconds))});
        co_await NextFrame();
    }
    // The loop stops short of the end, so the exact end is fed here. The frame after it lets the
    // program see the pointer there before it goes up.
    Input::Feed({.What = Kind::Move, .Position = to});
    co_await NextFrame();
    Input::Feed({.What = Kind::Up, .Position = to});
    co_await NextFrame();
}

}   // namespace engine
