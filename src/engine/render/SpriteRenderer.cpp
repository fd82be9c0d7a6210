/*
 * Draws one sprite in its object's own axes and keeps the list of enabled masks. Draw changes the
 * canvas without restoring it, so the caller has to open a scope around it.
 */
#include "engine/render/SpriteRenderer.h"

#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

PerRun<std::vector<SpriteMask*>> activeMasks;

}   // namespace

SpriteRenderer::SpriteRenderer() = default;
SpriteRenderer::~SpriteRenderer() = default;

Vector2 SpriteRenderer::Size() const { return DrawnSize ? *DrawnSize : Sprite ? Sprite->Size() : Vector2{}; }

Bounds SpriteRenderer::Bounds() const { return Sprite ? Sprite->Around(Size()) : engine::Bounds{}; }

void SpriteRenderer::Draw(Canvas& canvas) const {
    if (!Sprite || Alpha <= 0) return;
    const Rect area = ToCanvas(Bounds());
    if (area.W <= 0 || area.H <= 0) return;
    // Mirrors around the object's origin, not the sprite's middle: with the pivot "left", a
    // flipped sprite extends to the left.
    if (FlipX || FlipY) canvas.Scale(FlipX ? -1.f : 1.f, FlipY ? -1.f : 1.f);
    canvas.Fade(Alpha);
    if (Tint != White) canvas.Tint(Tint);
    if (Glow > 0) canvas.Glow(Glow);
    Vector2 offset;   // of the view into the picture, in sprite sizes with y up
    if (!Materials().empty()) {
        static const EventName mainTexture = "_MainTex";
        const Material& material = Materials().front();
        material.Apply(canvas);
        // A texture from the material replaces the picture, while the sprite still determines the
        // area. Tiling and scrolling do not apply to it.
        if (const ImagePtr& texture = material.Texture(mainTexture)) return canvas.Draw(texture, area);
        offset = material.TextureOffset(mainTexture);
    }
    // The remainder is taken in double, before narrowing, so movement stays smooth in long runs:
    // time 10.5 at speed 0.5 gives 0.25.
    const auto wrapped = [](float speed) { return float(std::fmod(Clock::Time() * double(speed), 1.0)); };
    if (Scroll.x != 0 || Scroll.y != 0) offset -= {wrapped(Scroll.x), wrapped(Scroll.y)};
    // A shifted sprite is drawn as tiles of its full drawn size, so what leaves on one side
    // returns on the other.
    if (IsTiled || offset.x != 0 || offset.y != 0)
        Sprite->DrawTiled(canvas, area, IsTiled ? Sprite->Size() : Size(), {offset.x, -offset.y});
    else
        Sprite->Draw(canvas, area);
}

void SpriteMask::OnEnabled() { activeMasks->push_back(this); }
void SpriteMask::OnDisabled() { std::erase(*activeMasks, this); }
const std::vector<SpriteMask*>& SpriteMask::Active() { return *activeMasks; }

}   // namespace engine
