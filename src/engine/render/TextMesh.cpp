/*
 * Draws and measures text through one cached layout, which is made in pixels and scaled back to
 * units. Layout rebuilds it when the text, font or style differs from what was last shown; Alpha
 * is not part of that, so fading costs no new layout.
 */
#include "engine/render/TextMesh.h"

#include "engine/draw/text/LayoutShelf.h"
#include "engine/tween/Property.h"

namespace engine {

const Property TextMesh::AlphaProperty{
    "Alpha", 1, [](const void* text, float* values) { values[0] = static_cast<const TextMesh*>(text)->Alpha; },
    [](void* text, const float* values) { static_cast<TextMesh*>(text)->Alpha = values[0]; }};

const TextLayout& TextMesh::Layout() const {
    TextStyle style;
    style.Size = Size * PixelsPerUnit;
    style.SetColor(Tint);
    style.Bold = Bold;
    style.OutlineWidth = OutlineWidth * PixelsPerUnit;
    style.Outline = Outline;
    // With the same font name, the last typeface is reused, so FindFont is not called and the
    // comparison depends on the other style values. The returned reference holds until the next
    // rebuild.
    if (_layout && _shown.text == Text && _shown.font == Font) {
        style.Typeface = _shown.style.Typeface;
        if (style == _shown.style) return *_layout;
    }
    style.Typeface = FindFont(Font);
    _shown = {Text, Font, style};
    _layout = LayoutShelf::Get(Text, style);
    return *_layout;
}

Vector2 TextMesh::TextSize() const { return Vector2{Layout().Width(), Layout().Height()} / PixelsPerUnit; }

Bounds TextMesh::Bounds() const {
    const Vector2 half = TextSize() / 2;
    return {-half, half};
}

void TextMesh::Draw(Canvas& canvas) const {
    if (Text.empty() || Alpha <= 0) return;
    canvas.Fade(Alpha);
    canvas.Scale(1 / PixelsPerUnit, 1 / PixelsPerUnit);
    const TextLayout& layout = Layout();
    layout.Draw(canvas, -layout.Width() / 2, -layout.Height() / 2);
}

}   // namespace engine
