#include "engine/core/Log.h"
#include "engine/draw/DrawThreads.h"
#include "engine/draw/text/FontFace.h"
#include "engine/draw/text/RichText.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::vector<std::string> LinesOf(const std::string& text, const TextLayout& layout) {
    std::vector<std::string> lines;
    for (const TextLayout::Line& line : layout.Lines()) lines.push_back(text.substr(line.From, line.To - line.From));
    return lines;
}

int Opaque(const Pixels& pixels) {
    int count = 0;
    for (int y = 0; y < pixels.Height(); ++y)
        for (int x = 0; x < pixels.Width(); ++x) count += pixels.At(x, y).A > 0;
    return count;
}

}   // namespace

TEST(Text, BreaksLinesAsEachLanguageDoes) {
    const struct {
        const char* text;
        float width;
        std::vector<std::string> lines;
    } cases[] = {
        {"Raise the sails", 200, {"Raise ", "the sails"}},
        {"one\ntwo\n", 0, {"one\n", "two\n", ""}},
        {"", 200, {""}},
        // Thai has no spaces between words: they come from a dictionary.
        {"การต่อสู้ของกัปตัน", 200, {"การต่อสู้", "ของกัปตัน"}},
        // Chinese breaks anywhere, but never before a full stop or a comma.
        {"船长，升起风帆。", 128, {"船长，升", "起风帆。"}},
        {"升起了风帆。", 170, {"升起了", "风帆。"}},
        {"Unbreakable", 100, {"Unbre", "akable"}},
    };
    for (const auto& test : cases) {
        const TextLayout layout(test.text, {.Size = 32}, {.Width = test.width});
        EXPECT_EQ(LinesOf(test.text, layout), test.lines);
        EXPECT_LE(layout.Width(), test.width > 0 ? test.width + 0.1f : 1000) << test.text;
    }
}

TEST(Text, LeavesNoShortWordAloneOnTheLastLine) {
    const std::string text = "Two cooks spoil the broth. Tap one of them.";
    const TextLayout layout(text, {}, {.Width = TextLayout(text, {}).Width() * 0.95f});
    ASSERT_EQ(layout.Lines().size(), 2u);
    EXPECT_GT(layout.Lines()[1].Width, layout.Lines()[0].Width * 0.7f);
}

TEST(Text, JoinedEmojiFlagsAndMarksAreOneCharacter) {
    for (const char* text : {"🏴‍☠️", "🇮🇩", "👩🏽‍✈️", "1️⃣", "🐙"}) {
        const TextLayout layout(text, {});
        ASSERT_EQ(layout.Glyphs().size(), 1u) << text;
        EXPECT_TRUE(layout.Glyphs()[0].Face->IsColored()) << text;
    }
    // The vowel and the tone stand above the letter and take no room.
    const TextLayout marked("ที่", {}), bare("ท", {});
    EXPECT_FLOAT_EQ(marked.Width(), bare.Width());
    EXPECT_EQ(marked.ByteAt(marked.Width() * 0.9f, 0), std::string("ที่").size());
}

TEST(Text, EveryLanguageFindsItsLetters) {
    for (const char* text : {"Battle!", "战斗！", "การต่อสู้", "Pertempuran", "“海盗”——船长"}) {
        const TextLayout layout(text, {.Bold = true});
        for (const TextLayout::Glyph& glyph : layout.Glyphs()) EXPECT_NE(glyph.Index, 0u) << text;
    }
}

TEST(Text, AMissingFontIsLoggedOnceAndTheOthersServe) {
    int lines = 0;
    const LogListener listener(
        [&](LogLevel, std::string_view line) { lines += line.find("Nowhere.ttf") != line.npos; });
    const Font::File missing{"Nowhere.ttf", {}}, thai{"truetype/noto/NotoSansThai-Regular.ttf", {}};
    for (int i = 0; i < 2; ++i) {
        const auto font = std::make_shared<Font>("half", std::vector{missing, thai});
        EXPECT_NE(TextLayout("ที่", {.Typeface = font}).Glyphs()[0].Index, 0u);
    }
    EXPECT_EQ(lines, 1);

    // Without any font a text still takes its place.
    const auto none = std::make_shared<Font>("none", std::vector{missing});
    const TextLayout layout("Gold 船", {.Typeface = none, .Size = 40});
    EXPECT_GT(layout.Width(), 100);
    Canvas canvas(200, 50);
    canvas.Begin(Black);
    layout.Draw(canvas, 0, 0);
    canvas.Finish();
}

TEST(Text, FitsItsBox) {
    const std::string text = "Reward for the strongest captain of the season";
    const TextStyle style{.Size = 30};
    const float full = TextLayout(text, style).Width();

    const TextLayout shrunk(text, style, {.Width = full / 2, .Wrap = false, .Shrink = true});
    EXPECT_NEAR(shrunk.Shrunk(), 0.5f, 0.01f);
    EXPECT_LE(shrunk.Width(), full / 2 + 0.1f);

    const TextLayout cut(text, style, {.Width = full / 2, .Wrap = false, .Ellipsis = true});
    EXPECT_LE(cut.Width(), full / 2 + 0.1f);
    EXPECT_GT(cut.Width(), full / 2 - 40);

    const TextLayout lines(text, style, {.Width = full / 4, .Height = 90, .Ellipsis = true});
    EXPECT_EQ(lines.Lines().size(), 2u);

    const TextLayout right("abc", style,
                           {.Width = 300, .Height = 100, .Horizontal = Align::End, .Vertical = Align::End});
    EXPECT_NEAR(right.Lines()[0].X + right.Width(), 300, 0.1f);
    EXPECT_NEAR(right.Lines()[0].Top + right.Height(), 100, 0.1f);
}

TEST(Text, CaretGoesWhereTheFingerPoints) {
    const std::string text = "你好 abc\nsecond";
    const TextLayout layout(text, {});
    for (const size_t byte : {size_t{0}, size_t{3}, size_t{6}, size_t{8}, text.find("second"), text.size()}) {
        const TextLayout::Caret caret = layout.CaretAt(byte);
        EXPECT_EQ(layout.ByteAt(caret.X + 1, caret.Top + 1), byte);
    }
}

TEST(Text, IsDrawnOnceAndKept) {
    Canvas canvas(200, 60);
    const TextLayout layout("Gold", {.Size = 40, .Top = {255, 0, 0}, .Bottom = {255, 0, 0}});
    const auto frame = [&] {
        canvas.Begin(Transparent);
        layout.Draw(canvas, 5, 0);
        return canvas.Finish();
    };
    EXPECT_TRUE(frame());
    EXPECT_GT(Opaque(canvas.Result()), 500);
    EXPECT_FALSE(frame());
}

TEST(Text, SharedAtTwoScalesIsNotRepaintedInTurn) {
    Canvas canvas(200, 120);
    canvas.UseThreads();
    const TextLayout layout("Gold", {.Size = 40});
    for (int frame = 0; frame < 20; ++frame) {
        canvas.Begin(Transparent);
        layout.Draw(canvas, 5, 0);
        canvas.Scale(0.6f, 0.6f);
        layout.Draw(canvas, 5, 100);
        const bool hasChanged = canvas.Finish();
        EXPECT_FALSE(hasChanged && frame > 2) << "frame " << frame;
    }
}

TEST(RichText, ReadsItsMarkUp) {
    const auto find = [](std::string_view source, float width, float height) {
        EXPECT_EQ(source, "ui://Common/gold");
        return InlineObject{width, height, {}};
    };
    const auto spans = ParseRichText(
        "Gain [color=#ff0000,#00ff00][size=50]9[/size]![/color]<br><img src='ui://Common/gold' width='150%' "
        "height='20'> [a] 1<2",
        {.Size = 40}, find);
    ASSERT_EQ(spans.size(), 6u);
    EXPECT_EQ(spans[0].Text, "Gain ");
    EXPECT_EQ(spans[1].Style.Size, 50);
    EXPECT_EQ(spans[1].Style.Top, (Color{255, 0, 0}));
    EXPECT_EQ(spans[2].Text, "!");
    EXPECT_EQ(spans[2].Style.Bottom, (Color{0, 255, 0}));
    EXPECT_EQ(spans[3].Text, "\n");
    EXPECT_EQ(spans[4].Object.Width, 60);
    EXPECT_EQ(spans[4].Object.Height, 20);
    EXPECT_EQ(spans[5].Text, " [a] 1<2");

    const auto price = ParseRichText("[color=#ff0000]3[/color]/5", {.OutlineWidth = 4}, find);
    EXPECT_EQ(price.at(0).Style.Outline, White);
    EXPECT_EQ(price.at(1).Style.Outline, Black);

    EXPECT_EQ(PlainText("[color=#12][size=x]left [b]open"), "[color=#12][size=x]left open");
}

TEST(Text, WaitsForTheNextFrameWhenALiveCanvasHasPaintedEnough) {
    Canvas canvas(200, 60);
    canvas.UseThreads();
    const TextLayout text("Ahoy", {});
    const auto isShown = [&](double paintedMs) {
        canvas.Begin(Transparent);
        canvas.Threads()->PaintingMs = paintedMs;
        text.Draw(canvas, 0, 0);
        canvas.Finish();
        return Opaque(canvas.Result()) > 0;
    };
    EXPECT_FALSE(isShown(100));
    EXPECT_TRUE(isShown(0));
    EXPECT_TRUE(isShown(100));
}

TEST(RichText, TextsFromOutsideDoNoHarm) {
    for (const std::string typed :
         {"[size=15000]Anne", "[b]x[/b][/color]", "<img src='gem'><br>", "[[][<]", "a[", "<"}) {
        const auto spans = ParseRichText("[color=#ff0000]" + EscapeMarkup(typed) + "[/color]!", {});
        ASSERT_EQ(spans.size(), 2u) << typed;
        EXPECT_EQ(spans[0].Text, typed);
        EXPECT_EQ(spans[1].Text, "!");
    }

    const auto find = [](std::string_view, float width, float height) { return InlineObject{width, height, {}}; };
    const auto spans = ParseRichText("[size=15000]A<img src='x' width='90000' height='9000%'>", {}, find);
    ASSERT_EQ(spans.size(), 2u);
    EXPECT_EQ(spans[0].Style.Size, 300);
    EXPECT_EQ(spans[1].Object.Width, 1080);
    EXPECT_EQ(spans[1].Object.Height, 1080);
}
