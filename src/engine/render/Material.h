#pragma once

#include "engine/core/EventName.h"
#include "engine/draw/Canvas.h"
#include "engine/math/Vector.h"

#include <vector>

namespace engine {

// Named values that change how a renderer looks. These have an effect, all others are only kept:
//   _IsFlash         0 to 1: white as in a hit
//   _EmissionPower   above 0: shines
//   _DissolveEffect, _Clip   0 to 1: how much has gone
//   _MainTex         shown in place of the sprite
class Material {
public:
    float Float(EventName name) const;   // 0 when it was never set
    void SetFloat(EventName name, float value);
    const ImagePtr& Texture(EventName name) const;
    void SetTexture(EventName name, ImagePtr texture);
    Vector2 TextureOffset(EventName name) const;
    void SetTextureOffset(EventName name, Vector2 offset);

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
};

}   // namespace engine
