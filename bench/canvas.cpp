// A screen as the game draws it. The floor blends the same pixels by hand.
#include "Allocations.h"
#include "Ratio.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/picture/PictureBook.h"
#include "engine/draw/pixel/PixelOps.h"
#include "engine/draw/text/TextLayout.h"

using namespace engine;

namespace {

// Times a full game screen drawn through the engine's canvas against the least work for a like
// picture, a plain loop that blends ready pixels. Screen places its objects once, from a fixed
// seed, and both ways use those places. PrepareHand must run before BlendByHand, since it draws
// each object alone on a small canvas and keeps the result as an image. main reports the ratios
// and the requests for memory, and a miss makes the exit code 1.
constexpr int screenWidth = 720, screenHeight = 1280;

// 400 objects in all places: a background, 39 panels, 260 icons and 100 texts.
class Screen {
public:
    Screen() {
        _book.Read(R"(<pictures>
            <panel name="sea" size="720 1280"><box fill="#2777bd #0a2350"/></panel>
            <panel name="panel" size="300 120"><box round="20" fill="#f8e0a0 #d6a85a" border="4 #7a4a20"/></panel>
            <picture name="icon" size="64 64"><glyph text="🐙"/></picture></pictures>)",
                   "bench");
        for (int i = 0; i < 400; ++i) {
            // The kind is also an index into the sizes here and the names in PrepareHand, so the
            // enum's order must match both.
            const Kind kind = i == 0 ? Sea : i < 40 ? Panel : i < 300 ? Icon : Text;
            const float sizes[][2] = {{screenWidth, screenHeight}, {300, 120}, {64, 64}, {192, 34}};
            // The room left over is the range of the place, so a panel gets an X from 0 to 720 -
            // 300 = 420. BlendByHand doesn't clip and relies on this.
            _things.push_back({kind, At(screenWidth - sizes[kind][0]), At(screenHeight - sizes[kind][1]),
                               sizes[kind][0], sizes[kind][1]});
            if (kind == Text) _texts.emplace_back("Captain " + std::to_string(i), TextStyle{.Size = 25, .Bold = true});
        }
    }

    bool Draw(Canvas& canvas, float moved = 0) const {
        const PicturePtr pictures[] = {_book.Find("sea"), _book.Find("panel"), _book.Find("icon")};
        canvas.Begin(Black);
        // Texts were added in the order of their things, so one step for each text thing keeps the
        // two in line.
        auto text = _texts.begin();
        for (const Thing& thing : _things) {
            const float x = thing.X + (&thing - _things.data() > 375 ? moved : 0);
            if (thing.What == Text)
                text++->Draw(canvas, x, thing.Y);
            else
                pictures[thing.What]->Draw(canvas, {x, thing.Y, thing.W, thing.H});
        }
        return canvas.Finish();
    }

    void BlendByHand(Pixels& screen) const {
        const PixelOps& ops = FastestPixelOps();
        for (const Copy& copy : _copies) {
            const Pixels& from = copy.From->Content();
            uint32_t* to = screen.Row(copy.Y) + copy.X;
            if (!copy.From->IsOpaque()) {
                ops.Cover(to, screenWidth, from.Row(0), from.Width(), from.Width(), from.Height());
                continue;
            }
            for (int y = 0; y < from.Height(); ++y)
                std::copy_n(from.Row(y), from.Width(), to + ptrdiff_t{y} * screenWidth);
        }
    }

    // The same pictures, cut out of the screen as it draws them one by one.
    void PrepareHand() {
        // One copy is added for each thing, so the number of copies is the index of the current
        // thing: at thing 300 it picks text 0. That holds only if _copies starts empty, so call
        // this once.
        for (const Thing& thing : _things) {
            Canvas canvas(static_cast<int>(thing.W), static_cast<int>(thing.H));
            canvas.Begin(Transparent);
            if (thing.What == Text)
                _texts[_copies.size() - 300].Draw(canvas, 0, 0);
            else
                _book.Find(std::array{"sea", "panel", "icon"}[thing.What])->Draw(canvas, {0, 0, thing.W, thing.H});
            canvas.Finish();
            _copies.push_back({MakeImage(canvas.Result()), static_cast<int>(thing.X), static_cast<int>(thing.Y)});
        }
    }

private:
    enum Kind { Sea, Panel, Icon, Text };
    struct Thing {
        Kind What;
        float X, Y, W, H;
    };
    struct Copy {
        ImagePtr From;
        int X, Y;
    };

    float At(float room) {
        // The product can pass 32 bits, hence the 64-bit seed. A room of 0, as the background has,
        // gives 0.
        _seed = _seed * 16807 % 2147483647;
        return static_cast<float>(_seed % (static_cast<int64_t>(room) + 1));
    }

    int64_t _seed = 42;
    PictureBook _book;
    std::vector<Thing> _things;
    std::vector<TextLayout> _texts;
    std::vector<Copy> _copies;
};

}   // namespace

int main() {
    Screen screen;
    screen.PrepareHand();
    Pixels byHand(screenWidth, screenHeight);
    Canvas canvas(screenWidth, screenHeight);
    screen.Draw(canvas);

    const double floor = bench::Median(60, 5, [&] { screen.BlendByHand(byHand); });
    const double whole = bench::Median(60, 5, [&] {
        // The figure for the same screen again comes from the same call without this line.
        canvas.RedrawAll();
        screen.Draw(canvas);
    });
    const double still = bench::Median(60, 5, [&] { screen.Draw(canvas); });
    float moved = 0;
    // Switches between 3 and 0, so no two of these frames in a row are alike.
    const double moving = bench::Median(60, 5, [&] { screen.Draw(canvas, moved = moved == 0 ? 3 : 0); });
    const size_t before = bench::allocations;
    screen.Draw(canvas);
    canvas.RedrawAll();
    screen.Draw(canvas);
    const size_t allocated = bench::allocations - before;

    std::printf("%s: by hand %.0f us, drawn %.0f us, 25 texts moving %.0f us\n", FastestPixelOps().Name, floor / 1000,
                whole / 1000, moving / 1000);
    bool isMet = bench::Report("400 objects drawn / blended by hand", whole / floor, 4, "x");
    isMet &= bench::Report("the same screen again / blended by hand", still / floor, 0.2, "x");
    isMet &= bench::Report("allocations in a steady frame", static_cast<double>(allocated), 0, "");
    return isMet ? 0 : 1;
}
