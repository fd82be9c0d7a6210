#include "engine/draw/Canvas.h"
#include "engine/math/Random.h"

#include "engine/draw/pixel/PixelOps.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

// Left column red, right column green, in two rows.
ImagePtr TwoColumns() {
    Pixels pixels(2, 2);
    for (int y = 0; y < 2; ++y) {
        pixels.Row(y)[0] = Premultiplied(red);
        pixels.Row(y)[1] = Premultiplied(green);
    }
    return MakeImage(std::move(pixels));
}

ImagePtr Plain(int width, int height, Color color) { return MakeImage(Pixels(width, height, Premultiplied(color))); }

}   // namespace

TEST(Canvas, PlacesImagesPlainMirroredTurnedAndStretched) {
    const ImagePtr image = TwoColumns();
    const struct {
        const char* name;
        Matrix place;
        Color topLeft, topRight, bottomLeft;
    } cases[] = {
        {"plain", Matrix::Move(4, 4), red, green, red},
        {"between pixels", Matrix::Move(4.4f, 3.6f), red, green, red},
        {"mirrored", Matrix::Move(6, 4) * Matrix::Scale(-1, 1), green, red, green},
        {"quarter turn", Matrix::Move(6, 4) * Matrix::Turn(90), red, red, green},
        {"upside down", Matrix::Move(6, 6) * Matrix::Turn(180), green, red, green},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        Canvas canvas(10, 10);
        canvas.Begin(Black);
        canvas.Apply(test.place);
        canvas.Draw(image, 0, 0);
        canvas.Finish();
        EXPECT_EQ(canvas.Result().At(4, 4), test.topLeft);
        EXPECT_EQ(canvas.Result().At(5, 4), test.topRight);
        EXPECT_EQ(canvas.Result().At(4, 5), test.bottomLeft);
        EXPECT_EQ(canvas.Result().At(3, 4), Black);
        EXPECT_EQ(canvas.Result().At(6, 6), Black);
    }

    Canvas canvas(20, 20);
    canvas.Begin(Black);
    canvas.Draw(image, {0, 0, 20, 20});
    canvas.Finish();
    EXPECT_EQ(canvas.Result().At(0, 19), red);
    EXPECT_EQ(canvas.Result().At(19, 0), green);
    const Color middle = canvas.Result().At(10, 10);
    EXPECT_NEAR(middle.R, 128, 20);
    EXPECT_EQ(middle.A, 255);
}

TEST(Canvas, LooksAddUpWithinTheirScope) {
    Canvas canvas(6, 1);
    canvas.Begin(Black);
    const auto draw = [&, image = Plain(1, 1, {200, 100, 0})](int x, auto look) {
        const Canvas::Scope scope(canvas);
        look();
        canvas.Draw(image, static_cast<float>(x), 0);
    };
    draw(0, [&] { canvas.Fade(0.5f); });
    draw(1, [&] { canvas.Tint({128, 255, 255}); });
    draw(2, [&] { canvas.Grey(); });
    draw(3, [&] { canvas.Flash(White, 1); });
    draw(4, [&] {
        canvas.Draw(Plain(1, 1, blue), 4, 0);
        canvas.Glow(1);
    });
    draw(5, [] {});
    canvas.Finish();
    const Pixels& result = canvas.Result();
    EXPECT_EQ(result.At(0, 0), (Color{100, 50, 0}));
    EXPECT_EQ(result.At(1, 0), (Color{100, 100, 0}));
    EXPECT_EQ(result.At(2, 0), (Color{118, 118, 118}));
    EXPECT_EQ(result.At(3, 0), White);
    EXPECT_EQ(result.At(4, 0), (Color{200, 100, 255}));
    EXPECT_EQ(result.At(5, 0), (Color{200, 100, 0}));
}

TEST(Canvas, AFlashLeavesDarkLines) {
    Canvas canvas(2, 1);
    canvas.Begin(Black);
    canvas.Flash(White, 0.5f);
    canvas.Draw(Plain(1, 1, {44, 26, 36}), 0, 0);
    canvas.Draw(Plain(1, 1, {200, 100, 0}), 1, 0);
    canvas.Finish();
    EXPECT_EQ(canvas.Result().At(0, 0), (Color{44, 26, 36}));
    EXPECT_NEAR(canvas.Result().At(1, 0).B, 128, 1);
}

TEST(Canvas, DissolvesAsMuchAsAskedFor) {
    for (const float gone : {0.f, 0.25f, 0.75f, 1.f}) {
        Canvas canvas(128, 128);
        canvas.Begin(Black);
        canvas.Dissolve(gone);
        canvas.Draw(Plain(128, 128, White), 0, 0);
        canvas.Finish();
        int left = 0;
        for (int y = 0; y < 128; ++y)
            for (int x = 0; x < 128; ++x) left += canvas.Result().At(x, y).R;
        EXPECT_NEAR(static_cast<float>(left) / (255 * 128 * 128), 1 - gone, 0.05f);
    }
}

TEST(Canvas, ClipsAndMasksNest) {
    Canvas canvas(8, 8);
    canvas.Begin(Black);
    {
        const Canvas::Scope scope(canvas);
        canvas.Clip({2, 2, 4, 4});
        canvas.Clip({0, 0, 4, 8});
        canvas.Fill({0, 0, 8, 8}, red);
        canvas.Mask(Plain(4, 4, White), {0, 0, 4, 4}, true);
        canvas.Draw(Plain(8, 8, green), 0, 0);
    }
    canvas.Finish();
    EXPECT_EQ(canvas.Result().At(1, 3), Black);
    EXPECT_EQ(canvas.Result().At(4, 3), Black);
    EXPECT_EQ(canvas.Result().At(3, 2), red);   // inside the mask that only shows what lies outside
    EXPECT_EQ(canvas.Result().At(3, 5), green);
}

TEST(Canvas, ASectorShowsItsPartOfThePie) {
    for (const float degrees : {0.f, 90.f, 180.f, 270.f, 360.f}) {
        Canvas canvas(20, 20);
        canvas.Begin(Black);
        canvas.MaskSector(10, 10, 0, degrees);
        canvas.Fill({0, 0, 20, 20}, White);
        canvas.Finish();
        const std::pair<int, int> quarters[] = {{15, 5}, {15, 15}, {5, 15}, {5, 5}};   // clockwise from the top
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(canvas.Result().At(quarters[i].first, quarters[i].second),
                      degrees > static_cast<float>(i) * 90 ? White : Black)
                << degrees << " degrees, quarter " << i;
    }
}

TEST(Canvas, DrawsOnlyWhatChanged) {
    Canvas canvas(300, 300);
    const ImagePtr image = Plain(10, 10, green);
    const auto frame = [&](float x) {
        canvas.Begin(Black);
        canvas.Fill({0, 0, 300, 100}, blue);
        canvas.Draw(image, x, 5);
        return canvas.Finish();
    };
    EXPECT_TRUE(frame(5));
    EXPECT_FALSE(frame(5));
    EXPECT_TRUE(frame(6));
    ASSERT_EQ(canvas.Changed().size(), 1u);
    EXPECT_EQ(canvas.Changed()[0], (PixelRect{0, 0, 64, 64}));
    EXPECT_EQ(canvas.Result().At(5, 5), blue);
    EXPECT_EQ(canvas.Result().At(15, 5), green);
    canvas.RedrawAll();
    EXPECT_TRUE(frame(6));
    EXPECT_EQ(canvas.Changed()[0], (PixelRect{0, 0, 300, 300}));
}

TEST(Canvas, PartsDrawnAgainMatchTheWhole) {
    const ImagePtr image = TwoColumns();
    const auto draw = [&](Canvas& canvas, bool withDot) {
        canvas.Begin(blue);
        {
            const Canvas::Scope scope(canvas);
            canvas.Move(90, 10);
            canvas.Turn(33);
            canvas.Draw(image, {0, 0, 150, 90});
        }
        if (withDot) canvas.Fill({70, 70, 9, 9}, White);
        canvas.Finish();
    };
    Canvas whole(200, 200), parts(200, 200);
    draw(whole, false);
    draw(parts, true);
    draw(parts, false);
    for (int y = 0; y < 200; ++y)
        ASSERT_TRUE(std::equal(whole.Result().Row(y), whole.Result().Row(y) + 200, parts.Result().Row(y)))
            << "row " << y;
}

TEST(PixelOps, EveryProcessorDrawsTheSamePixels) {
    constexpr int width = 37, height = 5;
    std::mt19937 random(7);
    std::vector<uint32_t> below(width * height), above(below.size());
    const auto pixel = [&] {
        const auto part = [&] { return static_cast<uint8_t>(random()); };
        const uint8_t alpha = random() % 4 == 0 ? 255 : part();
        return Premultiplied({part(), part(), part(), alpha});
    };
    std::generate(below.begin(), below.end(), pixel);
    std::generate(above.begin(), above.end(), pixel);

    const auto drawn = [&](const PixelOps& ops) {
        std::vector<uint32_t> to = below;
        ops.Cover(to.data(), width, above.data(), width, width, 2);
        ops.CoverTinted(&to[width * 2], width, above.data(), width, width, 2, 0x80ff4020);
        ops.CoverPlain(&to[3], width, 19, height, 0x80204060);
        ops.FadeBy(to.data(), above.data(), 21, false);
        ops.FadeBy(&to[width], above.data(), 21, true);
        // The line leaves the limits on both sides.
        const SampleLine line{above.data(),      width, -90000, 70000, 75000, 9000, 0, (width - 2) << 16, 0,
                              (height - 2) << 16};
        ops.Sample(&to[width * 4], width - 2, line);
        ops.CoverSampled(&to[width * 3], width - 1, line, 0x80ff4020);
        ops.CoverSampled(&to[width], 5, line, 0xffffffff);
        return to;
    };
    const std::vector<uint32_t> expected = drawn(*PlainPixelOps());
    for (const PixelOps* ops : {Sse2PixelOps(), Avx2PixelOps(), Avx512PixelOps(), NeonPixelOps()}) {
        if (!ops) continue;
        EXPECT_EQ(drawn(*ops), expected) << ops->Name;
    }
}

TEST(PixelOps, ABandGivesThePixelsOfItsRows) {
    const PixelOps& ops = FastestPixelOps();
    if (!ops.CoverBand) return;
    Rng random(1);
    const auto noise = [&](int count) {
        std::vector<uint32_t> pixels(count);
        for (uint32_t& pixel : pixels) pixel = random.Range(0, 1 << 30) * 5u;
        return pixels;
    };
    const auto step = [&] { return random.Range(-90000, 90000); };
    int compared = 0;
    for (int i = 0; i < 2000; ++i) {
        const int size = random.Range(8, 20), width = random.Range(1, 30), height = random.Range(1, 5);
        const std::vector<uint32_t> image = noise(size * size);
        const int last = (size - 2) << 16;
        const SampleBand band{{image.data(), size, random.Range(-200000, last + 200000),
                               random.Range(-200000, last + 200000), step(), step(), 0, last, 0, last},
                              step(),
                              step()};
        if (!band.IsCompact()) continue;
        const uint32_t tint = i % 2 ? 0xffffffff : 0x80ff4020;
        std::vector<uint32_t> expected = noise(32 * 4), drawn = expected;
        SampleLine line = band.First;
        for (int y = 0; y < height; ++y, line.X += band.DownX, line.Y += band.DownY)
            PlainPixelOps()->CoverSampled(&expected[y * 32], width, line, tint);
        ops.CoverBand(drawn.data(), 32, width, height, band, tint);
        ASSERT_EQ(drawn, expected) << i;
        ++compared;
    }
    EXPECT_GT(compared, 1000);
}
