#include "engine/draw/picture/PictureBook.h"

#include "engine/draw/DrawThreads.h"
#include "engine/draw/picture/PaintedSizes.h"
#include "engine/draw/pixel/Coverage.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

using namespace engine;

namespace {

Pixels Drawn(const Picture& picture, int width, int height) {
    Canvas canvas(width, height);
    canvas.Begin(Transparent);
    picture.Draw(canvas, {0, 0, static_cast<float>(width), static_cast<float>(height)});
    canvas.Finish();
    return canvas.Result();
}

}   // namespace

TEST(Picture, LayersShapesAndGlyphs) {
    PictureBook book;
    book.Read(R"(<pictures>
        <color name="sea" value="#0000ff"/>
        <panel name="box" size="100 40"><box fill="sea" border="4 #ff0000" round="8"/>
            <box inset="100%-20 10 10 50%" fill="white"/></panel>
        <picture name="octopus" size="100 100"><use picture="box" inset="0 60 0 0"/><glyph text="🐙" inset="10"/></picture>
        <picture name="grey" size="100 100"><glyph text="🐙" grey="yes"/></picture>
    </pictures>)",
              "test.xml");
    // Stretched, a panel keeps its border and corners.
    for (const int width : {100, 300}) {
        const Pixels box = Drawn(*book.Find("box"), width, 80);
        EXPECT_EQ(box.At(0, 0).A, 0);
        EXPECT_EQ(box.At(width / 2, 2), (Color{255, 0, 0}));
        EXPECT_EQ(box.At(width / 2, 6), (Color{0, 0, 255}));
        EXPECT_EQ(box.At(width - 6, 40), (Color{0, 0, 255}));
        EXPECT_EQ(box.At(width - 2, 40), (Color{255, 0, 0}));
        EXPECT_EQ(box.At(width - 21, 20), (Color{0, 0, 255}));
        EXPECT_EQ(box.At(width - 19, 20), White);
    }
    const Color octopus = Drawn(*book.Find("octopus"), 100, 100).At(50, 40);
    EXPECT_GT(octopus.R, octopus.B);
    const Color grey = Drawn(*book.Find("grey"), 50, 50).At(25, 20);
    EXPECT_EQ(grey.R, grey.B);
    EXPECT_EQ(grey.A, 255);
}

TEST(Picture, DrawsShapesAndOpenLinesInItsOwnUnits) {
    PictureBook book;
    book.Read(R"(<pictures>
        <style name="red" fill="#ff0000" outline="2 #00ff00"/>
        <picture name="figure" size="100 50">
            <line d="M10 10 L40 10 L40 40" width="6" style="red"/>
            <shape d="M50 10 H70 V30 H50 Z" fill="#0000ff" style="red"/>
            <box at="85 25 10 30" fill="white"/>
            <oval at="14 36 24" fill="none" border="3 white" style="red"/>
        </picture>
    </pictures>)",
              "test.xml");
    const Pixels figure = Drawn(*book.Find("figure"), 100, 50);
    EXPECT_EQ(figure.At(25, 10), (Color{255, 0, 0}));
    EXPECT_EQ(figure.At(25, 13), (Color{0, 255, 0}));
    EXPECT_EQ(figure.At(28, 22).A, 0) << "a line is neither closed nor filled";
    EXPECT_EQ(figure.At(51, 28), (Color{0, 0, 255})) << "a layer's own fill wins over its style";
    EXPECT_EQ(figure.At(48, 20), (Color{0, 255, 0}));
    EXPECT_EQ(figure.At(81, 11), White);
    EXPECT_EQ(figure.At(78, 25).A, 0);
    EXPECT_EQ(figure.At(14, 36).A, 0) << "an outline doesn't fill a ring";
}

TEST(Picture, IsMadeForItsPlaceOnceItStandsStill) {
    PictureBook book;
    book.Read("<pictures><picture name='dot' size='100 100'><oval fill='white'/></picture></pictures>", "test.xml");
    Canvas canvas(200, 200);
    const auto frame = [&](float scale) {
        canvas.Begin(Black);
        canvas.Scale(scale, scale);
        book.Find("dot")->Draw(canvas, {0, 0, 100, 100});
        return canvas.Finish();
    };
    EXPECT_TRUE(frame(1));
    EXPECT_TRUE(frame(0.7f));   // on its way: an image made for another scale
    EXPECT_TRUE(frame(0.8f));
    EXPECT_TRUE(frame(0.8f));   // came to rest: the exact one
    EXPECT_FALSE(frame(0.8f));
    EXPECT_EQ(canvas.Result().At(40, 1), White);
}

TEST(Picture, AClippedShapeHasNoLightAlongTheCut) {
    PictureBook book;
    book.Read(R"(<pictures><panel name="sea" size="100 40" clip="yes">
        <box inset="-20 10 -20 -20" fill="#0000ff" inner="0 4 2 white"/></panel></pictures>)",
              "test.xml");
    const Pixels sea = Drawn(*book.Find("sea"), 100, 40);
    EXPECT_NE(sea.At(50, 11), (Color{0, 0, 255}));
    for (int y = 0; y < 40; ++y)
        for (const int x : {0, 99}) EXPECT_EQ(sea.At(x, y), sea.At(50, y)) << x << " " << y;
}

TEST(Picture, AnOutlineIsARoundBrushAroundTheShape) {
    Coverage dot(21, 21);
    dot.Row(10)[10] = 255;
    dot.Grow(6.3f);
    for (int y = 0; y < 21; ++y)
        for (int x = 0; x < 21; ++x)
            ASSERT_NEAR(dot.Row(y)[x], std::clamp(6.8 - std::hypot(x - 10, y - 10), 0.0, 1.0) * 255, 1.01)
                << x << " " << y;
}

TEST(Picture, ALiveCanvasShowsASubstituteWhileALargeImageIsPainted) {
    PictureBook book;
    book.Read(R"(<pictures><panel name="board" size="100 100">
        <box fill="#00f" border="10 #f00" round="30" shadow="0 8 9 black; 0 2 3 black" inner="0 4 4 white/20"/>
        <glyph text="🐙" inset="40%"/></panel></pictures>)",
              "test.xml");
    const Picture& board = *book.Find("board");
    Canvas canvas(800, 800);
    canvas.UseThreads();
    const auto frame = [&](float width, float height) {
        canvas.Begin(Transparent);
        board.Draw(canvas, {0, 0, width, height});
        canvas.Finish();
        canvas.Threads()->WaitForBackground();
    };
    const auto isComplete = [&](int width, int height) {
        const Pixels expected = Drawn(board, width, height);
        for (int y = 0; y < height; ++y)
            if (!std::equal(expected.Row(y), expected.Row(y) + width, canvas.Result().Row(y))) return false;
        return true;
    };
    frame(800, 800);   // a blurred draft
    EXPECT_EQ(canvas.Result().At(100, 400), (Color{0, 0, 255}));
    EXPECT_FALSE(isComplete(800, 800));
    frame(800, 800);
    EXPECT_TRUE(isComplete(800, 800));

    const size_t bytes = PaintedSizes::BytesKept();
    for (const float width : {700.f, 600.f, 500.f}) frame(width, 800);   // stretched, with its border
    EXPECT_EQ(canvas.Result().At(492, 400), (Color{255, 0, 0}));
    EXPECT_EQ(canvas.Result().At(488, 400).B, 255);
    EXPECT_EQ(PaintedSizes::BytesKept(), bytes);
    for (int i = 0; i < 4; ++i) frame(500, 800);
    EXPECT_TRUE(isComplete(500, 800));
}

TEST(Picture, AHugeScaleDoesNotPaintAHugeImage) {
    PictureBook book;
    book.Read(
        R"(<pictures><picture name="dot" size="100 100"><box inset="0 0 98 98" fill="#00f"/></picture></pictures>)",
        "test.xml");
    const size_t bytes = PaintedSizes::BytesKept();
    Canvas canvas(100, 100);
    canvas.Begin(Transparent);
    book.Find("dot")->Draw(canvas, {0, 0, 30'000, 30'000});
    canvas.Finish();
    EXPECT_EQ(canvas.Result().At(50, 50), (Color{0, 0, 255}));
    EXPECT_LT(PaintedSizes::BytesKept() - bytes, 100'000u);
}

TEST(Picture, ParticlesOfEverNewSizesStopBeingPainted) {
    PictureBook book;
    book.Read(R"(<pictures><picture name="spark" size="40 40"><box fill="#ff0"/></picture></pictures>)", "test.xml");
    Canvas canvas(64, 64);
    const auto showParticles = [&](float firstScale) {
        for (int particle = 0; particle < 40; ++particle)
            for (int frame = 0; frame < 5; ++frame) {
                const float scale = firstScale + 0.005f * float(particle);
                canvas.Begin(Transparent);
                canvas.Scale(scale, scale);
                book.Find("spark")->Draw(canvas, {0, 0, 40, 40});
                canvas.Finish();
            }
    };
    const auto nextImageNumber = [] { return MakeImage(Pixels(1, 1))->Number(); };
    showParticles(0.8f);
    const uint64_t before = nextImageNumber();
    showParticles(0.802f);
    EXPECT_EQ(nextImageNumber(), before + 1);
}

TEST(Picture, ImagesAreKeptUntilTheMemoryBudgetIsSpent) {
    PictureBook book;
    book.Read(R"(<pictures><panel name="a" size="9 9"><box fill="white"/></panel>
                           <panel name="b" size="9 9"><box fill="white"/></panel></pictures>)",
              "test.xml");
    const Picture &used = *book.Find("a"), &other = *book.Find("b");
    const ImagePtr usedImage = used.Make(100, 100, 1).Content, otherImage = other.Make(100, 100, 1).Content;
    for (int i = 0; i < 6000; ++i) used.Make(100, 100, 1);
    other.Make(10, 10, 1);
    EXPECT_EQ(other.Make(100, 100, 1).Content, otherImage);

    const size_t budget = PaintedSizes::SetBudget(200'000);
    for (int width = 101; width < 120; ++width) {
        Drawn(used, 100, 100);
        Drawn(other, width, 100);
    }
    EXPECT_LE(PaintedSizes::BytesKept(), 200'000u);
    EXPECT_EQ(used.Make(100, 100, 1).Content, usedImage);
    EXPECT_NE(other.Make(100, 100, 1).Content, otherImage);
    PaintedSizes::SetBudget(budget);
}

TEST(Picture, MalformedTextNamesFileLineAndWhatWasExpected) {
    const struct {
        const char* wrong;
        const char* expected;
    } cases[] = {
        {"<picture name='a' size='10'/>", "art.xml:2: expected size=\"width height\""},
        {"<picture name='a' size='9 9'>\n<box fill='#12'/></picture>",
         "art.xml:3: expected a colour in fill, not \"#12\""},
        {"<picture name='a' size='9 9'><box color='red'/></picture>", "art.xml:2: expected one of"},
        {"<picture name='a' size='9 9'><blob/></picture>", "art.xml:2: expected box, oval,"},
        {"<picture name='a' size='9 9'><use picture='b'/></picture>", "art.xml:2: expected a picture written earlier"},
        {"<picture name='a' size='9 9'><path d='M 0 0 X'/></picture>", "art.xml:2: expected a path"},
        {"<picture name='a' size='9 9'><box shadow='1 2 3'/></picture>", "art.xml:2: expected shadow="},
        {"<picture name='a' size='9 9'><box shadow='0 0 1e9 #000'/></picture>",
         "art.xml:2: expected layers that reach"},
        {"<image/>", "art.xml:2: expected <picture>, <panel>, <color> or <style>, not <image>"},
        {"<picture name='a' size='9 9'><box></picture>", "art.xml:2: expected well-formed XML"},
    };
    for (const auto& test : cases) {
        ExpectLog(test.expected);
        PictureBook book;
        book.Read(std::string("<pictures><picture name='good' size='9 9'/>\n") + test.wrong + "</pictures>", "art.xml");
        EXPECT_EQ(book.Find("a"), nullptr) << test.wrong;
        EXPECT_NE(book.Find("good"), nullptr) << test.wrong;
    }
}

TEST(Picture, EverythingAuthoredCanBeDrawn) {
    PictureBook book;
    book.ReadFolder("content/pictures");
    EXPECT_NE(book.Find("button_green"), nullptr);
    for (const PicturePtr& picture : book.All()) {
        // Large pictures are made smaller, to save time.
        const float share = picture->Width() > 100 ? 0.25f : 1;
        const Picture::Made made = picture->Make(picture->Width() * share, picture->Height() * share, 1);
        EXPECT_GT(made.Content->Width(), 0) << picture->Name();
    }
}
