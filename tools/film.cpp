// Draws pictures of a seeded battle. tools/shot builds and starts it, and documents the options.
#include "engine/app/Screen.h"
#include "engine/core/Callback.h"
#include "engine/text/Parse.h"
#include "support/Duel.h"

#include <fmt/format.h>

#include <cstdio>
#include <stdexcept>

using namespace engine;

namespace {

// What the options can change, with the values that hold when they are left out.
struct Wishes {
    Duel Battle = Duel::Even(1);
    int Turn = 3;
    double At = 5, Step = 0.1;   // seconds after the turn's waves were built, and between two pictures
    int Frames = 1;
    int Width = 1080, Height = 1920;
    std::optional<Rect> Crop;
    float Zoom = 0;   // 0: as large as fits
};

// A count of 0 accepts any number of words; otherwise the number must match exactly. Throws at the
// first word that isn't a whole number.
std::vector<int> ReadNumbers(const std::string& text, const char* separator, size_t count = 0) {
    std::vector<int> numbers;
    for (const std::string_view word : SplitWords(text, separator)) {
        const std::optional<int> number = ParseInt(word);
        if (!number) throw std::runtime_error(fmt::format("expected a number, not \"{}\"", word));
        numbers.push_back(*number);
    }
    if (count != 0 && numbers.size() != count)
        throw std::runtime_error(fmt::format("expected {} numbers, not \"{}\"", count, text));
    return numbers;
}

// Applies one name=value pair. Wishes take effect in the order given: seed, wild and first replace
// the whole battle, so crew, opponent and luck must come after them or they are lost.
void ReadWish(Wishes& wishes, const std::string& name, const std::string& value) {
    // Asks for exactly one number, so "3,4" is refused instead of being cut to 3.
    const auto whole = [&] { return ReadNumbers(value, ",", 1)[0]; };
    const auto real = [&] {
        if (const std::optional<double> number = ParseDouble(value)) return *number;
        throw std::runtime_error("expected a number, not \"" + value + "\"");
    };
    // The readers capture by reference and live only for this call. Building the map runs none of
    // them; only the one found by name is called.
    const std::map<std::string, engine::Callback<void()>> readers = {
        {"seed", [&] { wishes.Battle = Duel::Even(uint64_t(whole())); }},
        {"wild", [&] { wishes.Battle = Duel::Wild(uint64_t(whole())); }},
        {"first", [&] { wishes.Battle = Duel::First(uint64_t(whole())); }},
        {"crew", [&] { wishes.Battle.Setup.Crew = ReadNumbers(value, ","); }},
        {"opponent", [&] { wishes.Battle.Setup.OpponentCrew = ReadNumbers(value, ","); }},
        {"luck", [&] { wishes.Battle.LuckyPoint = whole(); }},
        {"turn", [&] { wishes.Turn = whole(); }},
        {"at", [&] { wishes.At = real(); }},
        {"frames", [&] { wishes.Frames = std::max(whole(), 1); }},
        {"step", [&] { wishes.Step = real(); }},
        {"zoom", [&] { wishes.Zoom = float(real()); }},
        {"crop", [&] {
             // Left, top, width and height, in pixels of the screen before zooming.
             const std::vector<int> box = ReadNumbers(value, ",", 4);
             wishes.Crop = Rect{float(box[0]), float(box[1]), float(box[2]), float(box[3])};
         }}};
    const auto reader = readers.find(name);
    if (reader == readers.end()) throw std::runtime_error("unknown option " + name);
    reader->second();
}

Wishes ReadOptions(const std::vector<std::string>& options) {
    Wishes wishes;
    // Options come in pairs of name and value, hence the step of two. A name at the end without
    // its value is an error.
    for (size_t i = 0; i < options.size(); i += 2) {
        if (i + 1 == options.size()) throw std::runtime_error(options[i] + " needs a value");
        if (options[i] == "--size") {
            const std::vector<int> size = ReadNumbers(options[i + 1], "x", 2);
            wishes.Width = size[0], wishes.Height = size[1];
        } else if (options[i] == "--state") {
            for (const std::string_view word : SplitWords(options[i + 1])) {
                // "turn=4" splits into "turn" and "4". Without '=' find returns npos, and npos + 1
                // would wrap to 0 and make the whole word the value; the minimum makes the value
                // empty instead.
                const size_t equals = std::min(word.find('='), word.size() - 1);
                ReadWish(wishes, std::string(word.substr(0, equals)), std::string(word.substr(equals + 1)));
            }
        } else {
            throw std::runtime_error("unknown option " + options[i]);
        }
    }
    return wishes;
}

// The pictures in reading order, in as many lines as they need.
class Strip {
public:
    explicit Strip(const Wishes& wishes)
        : _crop(wishes.Crop.value_or(Rect{0, 0, float(wishes.Width), float(wishes.Height)})) {
        // A zoom that was given wins. Otherwise several pictures are halved, 1080 by 1920 becoming
        // 540 by 960, and a single one keeps its size.
        const float zoom = wishes.Zoom > 0 ? wishes.Zoom : wishes.Frames > 1 ? 0.5f : 1;
        // At least one pixel, because Save divides by the width.
        _width = std::max(int(_crop.W * zoom), 1);
        _height = std::max(int(_crop.H * zoom), 1);
    }

    int Count() const { return int(_pictures.size()); }

    // Cuts out the crop by drawing the whole screen shifted left and up by the crop's corner, then
    // scales it. Only the small result is kept, so long strips don't hold full screens in memory.
    void Add(const Pixels& screen) {
        Canvas canvas(int(_crop.W), int(_crop.H));
        canvas.Begin(Black);
        canvas.Draw(MakeImage(screen), -_crop.X, -_crop.Y);
        canvas.Finish();
        _pictures.push_back(MakeImage(canvas.Result().Resized(_width, _height)));
    }

    // Needs at least one picture, since clamp requires its upper bound not to be below 1. Film
    // calls it right after an Add.
    void Save(const std::string& file) const {
        // Six pictures 540 wide: 2160 / 540 = 4 columns, and (6 + 3) / 4 = 2 rows, rounded up. A
        // picture wider than 2160 still gets one column.
        const int columns = std::clamp(widest / _width, 1, Count()), rows = (Count() + columns - 1) / columns;
        // Gaps lie only between pictures, so the last one is taken off again. Four columns of 540
        // make 4 * 544 - 4 = 2172 pixels, a little over widest, which leaves the gaps out.
        Canvas canvas(columns * (_width + gap) - gap, rows * (_height + gap) - gap);
        canvas.Begin(Black);
        for (int i = 0; i < Count(); ++i)
            canvas.Draw(_pictures[size_t(i)], float(i % columns * (_width + gap)),
                        float(i / columns * (_height + gap)));
        canvas.Finish();
        SavePng(canvas.Result(), file);
    }

private:
    static constexpr int widest = 2160, gap = 4;

    Rect _crop;
    int _width = 0, _height = 0;
    std::vector<ImagePtr> _pictures;
};

// Plays the battle and looks at it from the callback, which returns true to go on and false to
// stop. It waits for the wished turn, sets the start time once, and then adds a picture whenever
// the next one is due. Returns 1 if the battle reported errors, otherwise 0.
int Film(const Wishes& wishes, const std::string& file) {
    Strip strip(wishes);
    std::optional<double> start;
    const DuelResult result = Play(wishes.Battle, [&](BattleDriver& game) {
        // Done inside the callback, where the game is already running, and only when the size
        // differs.
        if (Screen::Width() != wishes.Width || Screen::Height() != wishes.Height)
            Screen::SetResolution(wishes.Width, wishes.Height);
        const game::battle::MainBattle& battle = game.Battle();
        // Turn 0 doesn't wait for the player's turn, so the opening can be filmed as well.
        const bool isDue = wishes.Turn == 0 || battle.IsSelfTurn(BattleDriver::ECamp::Player);
        // Once set, start stays, so later turns don't move it. The comparison with >= also accepts
        // a later turn of the player if the wished number is the opponent's.
        if (!start && isDue && battle.GetCurrTurnNum() >= wishes.Turn) start = Clock::UnscaledTime() + wishes.At;
        // Picture n is due at start + n * Step, so with the defaults at 5, 5.1 and 5.2 seconds.
        // Counting from the start keeps delays from adding up, and the 1e-6 forgives rounding that
        // would put a picture off to the next frame.
        if (!start || Clock::UnscaledTime() < *start + strip.Count() * wishes.Step - 1e-6) return true;
        strip.Add(Screen::Picture());
        // The file is written only when the last picture is in; a battle that ends earlier leaves
        // none.
        if (strip.Count() == wishes.Frames) strip.Save(file);
        return strip.Count() < wishes.Frames;
    });
    // Printed before the check below, so that the crews and errors can be read even when the
    // battle was too short.
    fmt::print("{}, turn {}, hearts {}:{}\ncrew={}\nopponent={}\n", result.Map, result.Turns, result.Player.Hearts,
               result.Opponent.Hearts, fmt::join(result.Player.Crew, ","), fmt::join(result.Opponent.Crew, ","));
    for (const std::string& error : result.Errors) fmt::print("{}\n", error);
    if (strip.Count() < wishes.Frames) throw std::runtime_error("the battle is over before that");
    return result.Errors.empty() ? 0 : 1;
}

}   // namespace

// Exits with 0 for a filmed battle, 1 if that battle had errors and 2 if there is no picture
// because of an exception.
int main(int count, char** arguments) {
    try {
        if (count < 3) throw std::runtime_error("expected \"battle\" and a file for its picture");
        // With exactly three arguments the range is empty and the defaults apply. Options are read
        // before the battle starts, so a wrong one fails at once.
        return Film(ReadOptions({arguments + 3, arguments + count}), arguments[2]);
    } catch (const std::exception& error) {
        fmt::print("{}\n", error.what());   // the log goes elsewhere
        return 2;
    }
}
