#pragma once

#include "engine/draw/text/TextLayout.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Property.h"

#include <memory>
#include <string>

namespace engine {

// A text in the world, centred on its object.
class TextMesh : public Renderer {
public:
    std::string Text;
    std::string Font;    // by name; empty: the default one
    float Size = 0.5f;   // height of the letters, in units
    Color Tint = White;
    float Alpha = 1;
    bool Bold = true;
    float OutlineWidth = 0.04f;
    Color Outline = Black;

    Vector2 TextSize() const;

    engine::Bounds Bounds() const override;
    void Draw(Canvas& canvas) const override;

    static const Property AlphaProperty;

private:
    const TextLayout& Layout() const;

    // Letters are laid out in pixels: their measures are rounded there.
    static constexpr float PixelsPerUnit = 100;
    struct Shown {
        std::string text, font;
        TextStyle style;
        bool operator==(const Shown&) const = default;
    };
    mutable Shown _shown;
    mutable std::shared_ptr<const TextLayout> _layout;
};
AUTHORED(TextMesh, Layer, SortingOrder, Text, Font, Size, Tint, Alpha, Bold, OutlineWidth, Outline)

}   // namespace engine
