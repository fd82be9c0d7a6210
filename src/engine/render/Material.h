#pragma once

#include "engine/core/event/EventName.h"
#include "engine/draw/Canvas.h"
#include "engine/math/Vector.h"

#include <vector>

namespace engine {

// Named values that change how a renderer looks. These have an effect, all others are only kept:
//   _IsFlash          0 to 1: whitens it, as in a hit
//   _EmissionPower    how strong that flash is; it rests at 1, and 2 is nearly pure white
//   _Clip             0 to 1: how much has dissolved, while _DissolveEffect is above 0
//   _MainTex          its texture is shown in place of a sprite, and its offset scrolls the picture
class Material {
public:
    float Float(EventName name) const;   // 0 when it was never set
    void SetFloat(EventName name, float value);
    const ImagePtr& Texture(EventName name) const;
    void SetTexture(EventName name, ImagePtr texture);
    Vector2 TextureOffset(EventName name) const;
    void SetTextureOffset(EventName name, Vector2 offset);

    // A colour laid over it, as much as its opacity says.
    void SetOverlay(Color color) { _overlay = color; }

    void Apply(Canvas& canvas) const;

private:
    struct Entry {
        EventName name;
        float number = 0;
        ImagePtr texture = {};
        Vector2 offset = {};
    };
    const Entry& Find(EventName name) const;
    Entry& At(EventName name);

    std::vector<Entry> _entries;
    Color _overlay = Transparent;
};

}   // namespace engine
