#include "app/EveningSea.h"

#include "engine/app/Screen.h"
#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/PerRun.h"
#include "engine/draw/TextLayout.h"
#include "engine/input/Input.h"

#include <cmath>

namespace game {
namespace {

using namespace engine;

constexpr float width = 1080;
constexpr float horizon = 1050;

TextLayout Glyph(const char* text, float size) { return TextLayout(text, TextStyle{.Size = size}); }

class EveningSea {
public:
    EveningSea() {
        Audio::Play(SoundLayer::Music, "Sound/M_Harbour", true);
        _frame = Loop::At(Step::Frame).Add([this] { Sail(); });
        _painter = Screen::AddPainter(Screen::World, [this](Canvas& canvas) { Paint(canvas); });
    }

private:
    // Whoever taps calls the ship.
    void Sail() {
        if (Input::PointerWentUp()) {
            _target = Input::PointerPosition().x * width / float(Screen::Width());
            Audio::Play(SoundLayer::Sound, "Sound/BattleSummon");
        }
        _x += (_target - _x) * std::min(1.f, Clock::Dt());
    }

    void Paint(Canvas& canvas) const {
        const float height = width * float(Screen::Height()) / float(Screen::Width());
        canvas.Scale(float(Screen::Width()) / width, float(Screen::Width()) / width);
        canvas.MarkUsualScale();
        PaintSky(canvas);
        const float time = float(std::fmod(Clock::Time(), 600));
        for (int row = 0; row < 8; ++row) {
            if (row == 3) PaintShip(canvas, time);
            PaintWave(canvas, row, time, height);
        }
    }

    void PaintSky(Canvas& canvas) const {
        constexpr int bands = 150;
        constexpr Color high{28, 42, 96, 255}, low{255, 170, 112, 255};
        for (int band = 0; band < bands; ++band) {
            const float share = float(band) / (bands - 1);
            const float top = std::floor(horizon * float(band) / bands);
            canvas.Fill({0, top, width, std::ceil(horizon / bands) + 30}, Mix(high, low, share * share));
        }
        _sun.Draw(canvas, 640, 640);
        _cloud.Draw(canvas, 120, 420);
        _title.Draw(canvas, 0, 190);
    }

    void PaintShip(Canvas& canvas, float time) const {
        const Canvas::Scope scope(canvas);
        canvas.Move(_x, horizon + 70 + 10 * std::sin(time * 1.3f));
        canvas.Turn(4 * std::sin(time * 0.9f));
        _ship.Draw(canvas, -_ship.Width() / 2, -_ship.Height() * 0.82f);
    }

    static void PaintWave(Canvas& canvas, int row, float time, float height) {
        constexpr Color far{96, 128, 150, 255}, near{9, 38, 84, 255};
        const float top = horizon + float(row * row) * 14;
        const Color color = Mix(far, near, std::min(1.f, float(row + 2) / 8));
        constexpr float step = 12;
        for (float x = 0; x < width; x += step) {
            const float swell = std::sin(x * 0.012f + time * (0.6f + 0.08f * float(row)) + float(row) * 1.9f);
            canvas.Fill({x, top + swell * (3 + 2.2f * float(row)), step, height}, color);
        }
    }

    float _x = 540, _target = 540;
    TextLayout _ship = Glyph("⛵", 330), _sun = Glyph("🌕", 190), _cloud = Glyph("☁️", 210);
    TextLayout _title{"R7",
                      TextStyle{.Size = 150,
                                .Top = {255, 240, 168, 255},
                                .Bottom = {255, 201, 60, 255},
                                .Bold = true,
                                .OutlineWidth = 8,
                                .Outline = {61, 36, 18, 255}},
                      TextBox{.Width = width, .Horizontal = Align::Middle}};
    Subscription _frame, _painter;
};
PerRun<EveningSea> sea;

}   // namespace

void ShowEveningSea() { sea.Get(); }

}   // namespace game
