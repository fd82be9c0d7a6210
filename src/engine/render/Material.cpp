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
    if (_entries.empty()) return;
    const auto part = [this](EventName name) { return std::clamp(Float(name), 0.f, 1.f); };
    if (const float flash = part("_IsFlash"); flash > 0) canvas.Flash(kWhite, flash);
    if (const float power = part("_EmissionPower"); power > 0) canvas.Glow(power);
    if (const float gone = std::max(part("_DissolveEffect"), part("_Clip")); gone > 0) canvas.Dissolve(gone);
}

}   // namespace engine
