#include "engine/render/Material.h"

#include <algorithm>

namespace engine {

const Material::Entry& Material::Find(EventName name) const {
    static const Entry none{};
    const auto found = std::ranges::find(_entries, name, &Entry::name);
    return found == _entries.end() ? none : *found;
}

Material::Entry& Material::At(EventName name) {
    const auto found = std::ranges::find(_entries, name, &Entry::name);
    return found == _entries.end() ? _entries.emplace_back(Entry{name}) : *found;
}

float Material::Float(EventName name) const { return Find(name).number; }
void Material::SetFloat(EventName name, float value) { At(name).number = value; }
const ImagePtr& Material::Texture(EventName name) const { return Find(name).texture; }
void Material::SetTexture(EventName name, ImagePtr texture) { At(name).texture = std::move(texture); }
Vector2 Material::TextureOffset(EventName name) const { return Find(name).offset; }
void Material::SetTextureOffset(EventName name, Vector2 offset) { At(name).offset = offset; }

void Material::Apply(Canvas& canvas) const {
    static const EventName isFlash = "_IsFlash", emissionPower = "_EmissionPower", dissolve = "_DissolveEffect",
                           clip = "_Clip";
    if (_overlay.A > 0) canvas.Flash({_overlay.R, _overlay.G, _overlay.B}, float(_overlay.A) / 255);
    if (const float flash = Float(isFlash); flash > 0)
        canvas.Flash(White, flash * (0.5f + 0.15f * std::max(Float(emissionPower), 1.f)));
    if (Float(dissolve) > 0) canvas.Dissolve(std::clamp(Float(clip), 0.f, 1.f));
}

}   // namespace engine
