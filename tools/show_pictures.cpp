// Every picture of content/pictures with its name, or a battle scene that uses many of them, as a PNG:
//     show_pictures sheet.png [scene]
#include "engine/draw/PictureBook.h"
#include "engine/draw/TextLayout.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdio>
#include <exception>

using namespace engine;

namespace {

// Shared by the layouts and the canvas in Save, so a picture is as wide as its content expects.
constexpr float kWidth = 1080;

// The shadow grows with the letters: a size of 56 moves it down by 4.
TextStyle Style(float size, Color top, Color bottom, float outline = 0, Color around = kBlack) {
    TextStyle style;
    style.Size = size;
    style.Top = top;
    style.Bottom = bottom;
    style.Bold = true;
    style.OutlineWidth = outline;
    style.Outline = around;
    style.ShadowY = size / 14;
    return style;
}

// Centres the text in the area both ways. Text that is too long is made smaller rather than broken
// into lines, so a long picture name stays under its picture.
void Write(Canvas& canvas, std::string_view text, const TextStyle& style, const Rect& area) {
    const TextBox box{.Width = area.W,
                      .Height = area.H,
                      .Wrap = false,
                      .Shrink = true,
                      .Horizontal = Align::Middle,
                      .Vertical = Align::Middle};
    TextLayout(text, style, box).Draw(canvas, area.X, area.Y);
}

// Keeps only a reference, so the book must outlive the sheet.
class Sheet {
public:
    explicit Sheet(const PictureBook& book) : _book(book) {}

    // Gives the height that is needed.
    float Draw(Canvas& canvas) const {
        constexpr float kGap = 26, kName = 30;
        float x = kGap, y = kGap, rowHeight = 0;
        for (const PicturePtr& picture : _book.All()) {
            // The longer side is brought down to 340 and small pictures are not enlarged: 680 by
            // 340 becomes 340 by 170, while 60 by 60 stays as it is.
            const float fit = std::min(1.f, 340 / std::max(picture->Width(), picture->Height()));
            const float width = picture->Width() * fit, height = picture->Height() * fit;
            // A narrow picture still gets 150 units, to leave room for its name. One that is 60
            // wide is drawn 45 units in.
            const float place = std::max(width, 150.f);
            // The row is broken before the picture is drawn. A place is at most 340 wide, so the
            // first one in a row fits and no row stays empty.
            if (x + place + kGap > kWidth) {
                x = kGap;
                // The tallest picture decides how far the next row moves down: with 340 it is 340
                // + 30 + 26 = 396.
                y += rowHeight + kName + kGap;
                rowHeight = 0;
            }
            picture->Draw(canvas, {x + (place - width) / 2, y, width, height});
            Write(canvas, picture->Name(), Style(20, kWhite, kWhite, 2), {x, y + height + 6, place, kName});
            x += place + kGap;
            rowHeight = std::max(rowHeight, height);
        }
        // The last row was not added to y yet, so its height and names are counted here. An empty
        // book gives 82.
        return y + rowHeight + kName + kGap;
    }

private:
    const PictureBook& _book;
};

// Draws a fixed scene from the pictures of the given book and a few of its own, made from emoji.
// The given book is held by reference and must outlive the scene.
class BattleScene {
public:
    explicit BattleScene(const PictureBook& book) : _book(book) {
        _own.Read(R"(<pictures>
            <picture name="fish" size="60 60"><glyph text="🐟"/></picture>
            <picture name="bubble" size="40 40"><oval fill="#ffffff18" border="2 #ffffff60" inner="0 6 3 #ffffff80"/></picture>
        </pictures>)",
                  "scene");
        // The order matters, since the drawing code picks crews by index. The two boards use 0 to
        // 7 and 8 to 15, so there must be at least sixteen.
        const char* crews[] = {
            "🐙",    "🦑",          "🦈", "🐳",    "🐡", "🦀", "🐉", "🦞", "🧔", "👩🏻‍✈️",
            "🥷", "🏴‍☠️", "🦜", "🧜", "💀", "⚓"};
        for (const char* crew : crews)
            _own.Read(
                fmt::format(R"(<pictures><picture name="{0}" size="128 128"><glyph text="{0}" shadow="0 4 2 black/35"/>
                </picture></pictures>)",
                            crew),
                "scene");
        for (const char* crew : crews) _crews.push_back(_own.Find(crew));
    }

    // Later calls paint over earlier ones, so the sea comes first and the damage numbers follow
    // the boards. The height is fixed, unlike that of the sheet.
    float Draw(Canvas& canvas) const {
        Put(canvas, "sea", {0, 0, kWidth, 1920});
        DrawSwarm(canvas);
        DrawPurse(canvas);
        Put(canvas, "title", {250, 150, 580, 104});
        Write(canvas, "Pirate Bay", Style(54, kWhite, kWhite, 4, {90, 20, 12}), {330, 154, 420, 78});
        DrawBoard(canvas, 290, 0);
        DrawBoard(canvas, 850, 8);
        Write(canvas, "-1,280", Style(58, {255, 240, 120}, {255, 120, 30}, 5, {120, 20, 10}), {270, 410, 250, 80});
        Write(canvas, "+75 ❤️", Style(46, {220, 255, 160}, {80, 210, 60}, 5, {14, 80, 20}), {650, 980, 250, 70});
        DrawLetter(canvas);
        DrawButtons(canvas);
        return 1920;
    }

private:
    // The scene's own pictures win over those of the book with the same name. A missing one is
    // reported and left out, and the rest is still drawn.
    void Put(Canvas& canvas, std::string_view name, const Rect& area) const {
        const PicturePtr picture = _own.Find(name) ? _own.Find(name) : _book.Find(name);
        if (picture)
            picture->Draw(canvas, area);
        else
            std::printf("no picture \"%.*s\"\n", static_cast<int>(name.size()), name.data());
    }

    // Two hundred fish and bubbles, turned and scaled.
    void DrawSwarm(Canvas& canvas) const {
        for (int i = 0; i < 200; ++i) {
            // Move, Turn and Scale add up, so each turn of the loop needs its own scope to start
            // again from the untouched canvas.
            const Canvas::Scope scope(canvas);
            const float step = static_cast<float>(i);
            // Remainders scatter the swarm without random numbers, so each run draws the same
            // picture. For i = 4, x is 1084 - 1080 = 4 and y is 240 + 692 = 932.
            canvas.Move(std::fmod(step * 271, kWidth), 240 + std::fmod(step * 173, 1650.f));
            canvas.Turn(std::sin(step) * 25);
            // Sizes run from 0.4 to just under 0.9. A negative width in the next step mirrors
            // every third one.
            const float size = 0.4f + 0.5f * std::fmod(step * 0.37f, 1.f);
            canvas.Scale(i % 3 == 0 ? -size : size, size);
            // The area is centred on the origin, so that turning and scaling happen around the
            // middle of the picture.
            Put(canvas, i % 2 == 0 ? "bubble" : "fish", {-30, -30, 60, 60});
        }
    }

    void DrawPurse(Canvas& canvas) const {
        const std::pair<const char*, const char*> things[] = {{"coin", "2,500"}, {"gem", "120"}, {"ticket", "30/30"}};
        float x = 50;
        for (const auto& [picture, amount] : things) {
            Put(canvas, "dark", {x, 36, 300, 64});
            Put(canvas, picture, {x - 24, 30, 76, 76});
            Write(canvas, amount, Style(36, {255, 246, 200}, {255, 205, 70}), {x + 60, 36, 210, 64});
            // The three strips start at 50, 392 and 734, and the last one ends at 1034, inside the
            // width.
            x += 342;
        }
    }

    // Draws fifteen slots in three rows of five and fills the first eight with crews, starting at
    // index first.
    void DrawBoard(Canvas& canvas, float top, size_t first) const {
        Put(canvas, "board", {40, top, 1000, 546});
        for (size_t i = 0; i < 15; ++i) {
            // Slot 7 is in column 2 of row 1, so it lies at x = 82 + 372 = 454 and y = top + 196.
            const float x = 82 + static_cast<float>(i % 5) * 186, y = top + 40 + static_cast<float>(i / 5) * 156;
            Put(canvas, i % 2 == 0 ? "slot_light" : "slot", {x, y, 172, 142});
            if (i >= 8) continue;
            Put(canvas, "shadow", {x + 26, y + 98, 120, 36});
            _crews[first + i]->Draw(canvas, {x + 22, y + 2, 128, 128});
            Put(canvas, "bar", {x + 26, y + 120, 120, 18});
            // The bars differ in length without being random: i = 3 gives 48 and i = 7 gives 112.
            // The longest, 112, still fits into the frame of 120.
            Put(canvas, "bar_green", {x + 29, y + 123, 40 + static_cast<float>(i * 37 % 10) * 8, 12});
        }
    }

    void DrawLetter(Canvas& canvas) const {
        Put(canvas, "paper", {40, 1410, 1000, 270});
        TextStyle style;
        style.Size = 30;
        style.SetColor(_book.FindColor("ink").value_or(kBlack));
        float y = 1432;
        for (const char* text : {"Raise the sails, captain! The crew is ready for battle 🏴‍☠️",
                                 "船长，升起风帆！“海盗”们的战斗即将开始。", "กัปตัน กางใบเรือขึ้น! การต่อสู้กำลังจะเริ่มแล้ว",
                                 "Kapten, naikkan layar! Pertempuran segera dimulai."}) {
            TextLayout(text, style).Draw(canvas, 80, y);
            y += 56;
        }
    }

    void DrawButtons(Canvas& canvas) const {
        Put(canvas, "button_blue", {60, 1736, 220, 104});
        // Index 13 is the mermaid in the list of crews.
        _crews[13]->Draw(canvas, {130, 1740, 80, 80});
        Put(canvas, "button_green", {340, 1726, 400, 124});
        Write(canvas, "Battle!", Style(52, kWhite, kWhite, 4, {22, 84, 24}), {380, 1726, 320, 112});
        Put(canvas, "button_gold", {800, 1736, 220, 104});
        Put(canvas, "star", {872, 1746, 76, 76});
        Put(canvas, "red_dot", {996, 1722, 36, 36});
    }

    const PictureBook& _book;
    PictureBook _own;
    std::vector<PicturePtr> _crews;
};

// Content needs a Draw that takes a canvas and returns its height. It is drawn three times: once
// to measure, then twice at the final size.
template <class Content>
void Save(const Content& content, const std::string& file) {
    Canvas canvas(static_cast<int>(kWidth), 1920);
    canvas.Begin(kBlack);
    canvas.Resize(static_cast<int>(kWidth),
                  static_cast<int>(content.Draw(canvas)));   // the first time tells its height
    for (int frame = 0; frame < 2; ++frame) {                // and the last time everything has come to rest
        canvas.Begin({70, 110, 150});
        content.Draw(canvas);
        canvas.Finish();
    }
    // Only the second frame is left on the canvas by now, and it is the one that is saved.
    SavePng(canvas.Result(), file);
}

}   // namespace

int main(int count, char** arguments) {
    try {
        PictureBook book;
        book.ReadFolder("content/pictures");
        const std::string file = count > 1 ? arguments[1] : "pictures.png";
        // Any other second word, or none, gives the sheet of all pictures.
        if (count > 2 && std::string_view(arguments[2]) == "scene")
            Save(BattleScene(book), file);
        else
            Save(Sheet(book), file);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
