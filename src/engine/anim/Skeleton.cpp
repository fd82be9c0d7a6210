/*
 * Gives a model its look and forwards its animation calls to the Animator on the same object.
 * Skins change through Initialize, which runs ApplySkin inside ChangeRestPose, so that the skin's
 * scales and visibility become the rest pose that clips start from. _defaultLook holds what the
 * present skin has replaced, and ApplySkin puts that back before applying another. The remaining
 * methods find parts by name, mirror the rig, and give the bounds and drawing state of the body as
 * a whole.
 */
#include "engine/anim/Skeleton.h"

#include "engine/anim/Animator.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/render/SpriteRenderer.h"

#include <algorithm>

namespace engine {
namespace {

// Applies the change, and returns the one that undoes it.
SkinPart Apply(const SkinPart& change, Node& part) {
    // Fills just the fields that the change sets, so that undoing it leaves the others alone.
    // Without a SpriteRenderer, the sprite and tint of the change are passed over.
    SkinPart before;
    if (SpriteRenderer* renderer = part.Get<SpriteRenderer>()) {
        if (change.Sprite) before.Sprite = std::exchange(renderer->Sprite, *change.Sprite);
        if (change.Tint) before.Tint = std::exchange(renderer->Tint, *change.Tint);
    }
    if (change.Scale) {
        before.Scale = part.LocalScale();
        part.SetLocalScale(*change.Scale);
    }
    if (change.Shown) {
        before.Shown = part.Shown();
        part.SetShown(*change.Shown);
    }
    return before;
}

}   // namespace

Skeleton::Skeleton() = default;
Skeleton::~Skeleton() = default;

void ReadContent(ContentReader& reader, const Json& json, SkinsPtr& value) {
    if (!json.is_object()) return reader.Expected("skins in braces", json);
    using Skins = std::remove_const_t<SkinsPtr::element_type>;
    // Works on a copy, because the present skins are const and may be shared. The result is
    // assigned at the end, so the early returns leave value as it was.
    auto skins = value ? std::make_shared<Skins>(*value) : std::make_shared<Skins>();
    for (const auto& [name, parts] : json.items()) {
        if (!parts.is_object()) return reader.Expected("the parts of a skin in braces", parts);
        // A skin of a known name is added to, not replaced.
        Skin& skin = (*skins)[name];
        for (const auto& [part, change] : parts.items()) {
            if (change.is_string())
                ReadContent(reader, change, skin[part].Sprite);
            else
                ReadContent(reader, change, skin[part]);
        }
    }
    value = std::move(skins);
}

std::optional<float> Skeleton::Duration(std::string_view animation) const {
    const Animator* animator = Object().Get<Animator>();
    return animator ? animator->ClipLength(animation) : std::nullopt;
}

bool Skeleton::Play(std::string_view animation, bool loop, Callback<void()> onComplete) {
    Animator* animator = Object().Get<Animator>();
    return animator && animator->PlayClip(animation, loop, std::move(onComplete));
}

void Skeleton::Initialize() {
    if (Animator* animator = Object().Get<Animator>())
        animator->ChangeRestPose([this] { ApplySkin(); });
    else
        ApplySkin();
}

void Skeleton::SetSkin(std::string_view name) {
    InitialSkin = name;
    Initialize();
}

void Skeleton::SetScaleX(float scale) {
    if (scale == _scaleX) return;
    _scaleX = scale;
    // Counts from the width at creation, so repeated calls don't multiply up: a width of 0.5 and a
    // scale of -1 give -0.5.
    if (_rig) _rig->SetLocalScale({_rigWidth * scale, _rig->LocalScale().y, _rig->LocalScale().z});
}

Node* Skeleton::FindBone(std::string_view name) const { return FindPart(Object(), name); }

std::optional<Vector3> Skeleton::BonePosition(std::string_view name) const {
    const Node* bone = FindBone(name);
    if (!bone) return std::nullopt;
    return Vector3(Object().WorldPlace().MapBack(bone->WorldPlace().Origin));
}

std::optional<Vector3> Skeleton::BoneWorldPosition(std::string_view name) const {
    const Node* bone = FindBone(name);
    return bone ? std::optional(bone->Position()) : std::nullopt;
}

void Skeleton::OnCreated() {
    _rig = Object().Child("Rig");
    // Read before the first skin is applied, since a skin may scale the rig as well.
    if (_rig) _rigWidth = _rig->LocalScale().x;
    if (!InitialSkin.empty()) Initialize();
}

const Node* Skeleton::Parts() const { return _rig ? _rig.Get() : &Object(); }

Bounds Skeleton::Bounds() const {
    std::optional<engine::Bounds> all;
    for (const SpriteRenderer* part : Parts()->AllBelow<SpriteRenderer>()) {
        if (!part->Sprite) continue;
        const auto [min, max] = part->Bounds();
        // All four corners count, since a turned part can reach furthest with any of them.
        for (const Vector2 corner : {min, max, Vector2{min.x, max.y}, Vector2{max.x, min.y}}) {
            const Vector2 at = Object().ToLocal(part->Object().ToWorld(corner.WithZ())).Plane();
            // The box starts at the first corner; starting from zero would draw the object's
            // origin into it.
            if (!all) all = {at, at};
            all->Min = {std::min(all->Min.x, at.x), std::min(all->Min.y, at.y)};
            all->Max = {std::max(all->Max.x, at.x), std::max(all->Max.y, at.y)};
        }
    }
    return all.value_or(engine::Bounds{});
}

void Skeleton::Draw(Canvas& canvas) const {
    canvas.Fade(Alpha);
    if (Tint != White) canvas.Tint(Tint);
    if (!Materials().empty()) Materials().front().Apply(canvas);
}

void Skeleton::ApplySkin() {
    // The old changes are undone first, or the values saved below would be the last skin's instead
    // of the default ones. The exchange empties the list, so an unknown skin ends with the default
    // look and nothing to undo.
    for (const auto& [name, look] : std::exchange(_defaultLook, {}))
        if (Node* part = FindBone(name)) Apply(look, *part);
    if (!Skins) return;
    const auto skin = Skins->find(InitialSkin);
    if (skin == Skins->end()) return;
    for (const auto& [name, change] : skin->second) {
        if (Node* part = FindBone(name))
            _defaultLook[name] = Apply(change, *part);
        else
            Log(LogLevel::Warning, Object().Name(), " has no part ", name, " for its skin ", InitialSkin);
    }
}

}   // namespace engine
