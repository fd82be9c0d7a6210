/*
 * Puts an animation's values onto scene objects, and can put the objects back as they were. Start
 * resolves the animation's targets to bindings, noting their rest values, and lists in _moving
 * what the clip drives; Show evaluates those tracks, mixes in the earlier values during a blend
 * and hands the results to Write. Fields and properties are written at once, while an object's
 * relative movements gather in its Bone until WriteBones applies them together. Release must come
 * before a change to another animation, because bindings match targets by index.
 */
#include "engine/anim/Pose.h"

#include "engine/core/Log.h"
#include "engine/tween/NodeTweens.h"

#include <algorithm>

namespace engine {
namespace {

const Property shown{"Shown", 1,
                     [](const void* node, float* values) { values[0] = static_cast<const Node*>(node)->Shown(); },
                     [](void* node, const float* values) { static_cast<Node*>(node)->SetShown(values[0] > 0); }};

// Depth first, so a match deep inside the first child wins over a direct child further on. A
// doomed object is skipped with everything below it.
Node* FindAtAnyDepth(const Node& root, std::string_view name) {
    for (Node& child : root.Children()) {
        if (child.IsDoomed()) continue;
        if (child.Name() == name) return &child;
        if (Node* found = FindAtAnyDepth(child, name)) return found;
    }
    return nullptr;
}

const std::type_info& TypeOf(AnimationData::ValueKind kind) {
    if (kind == AnimationData::ValueKind::Color) return typeid(Color);
    return kind == AnimationData::ValueKind::Sprite ? typeid(SpritePtr) : typeid(float);
}

}   // namespace

Node* FindPart(const Node& root, std::string_view name) {
    Node* found = root.Child(name);
    return found ? found : FindAtAnyDepth(root, name);
}

void Pose::Start(Node& root, const AnimationData& data, const AnimationData::Clip& clip, float blend) {
    if (!_root) RenewReferences(root);
    // Binds all targets, not just this clip's, so that rest values are read before a clip moves
    // anything; later Starts skip this until Release. A target without a match gets a binding too,
    // which keeps the indices equal to those of data.Targets.
    for (size_t i = _bindings.size(); i < data.Targets.size(); ++i) {
        const AnimationData::Target& target = data.Targets[i];
        if (_bindings.emplace_back(Bind(root, target)).channel == Channel::None)
            Log(LogLevel::Warning, root.Name(), " has nothing to animate as ", target.Object, ":", target.Set);
    }
    _root = root;
    _moving.reserve(_bindings.size());

    // Treats everything as going back to rest, from the value last written; the loop below gives a
    // track again to what the new clip drives.
    for (Moving& moving : _moving) moving = {moving.binding, nullptr, _bindings[moving.binding].value};
    for (const AnimationData::Track& track : clip.Tracks) {
        const auto known = std::ranges::find(_moving, track.Target, &Moving::binding);
        if (known != _moving.end())
            known->track = &track;
        else
            _moving.push_back({track.Target, &track, _bindings[track.Target].rest});
    }
    _blend = _blendLeft = blend;
    Show(0, 0);
}

void Pose::Show(float time, float secondsPassed) {
    _blendLeft -= secondsPassed;
    // The share of the old value still left. With a blend of 0.2 s and 0.05 s left it is 0.25, so
    // a move from 10 to 2 stands at 2 + 8 * 0.25 = 4. A blend of 0 doesn't reach the division.
    const float earlier = _blendLeft > 0 ? _blendLeft / _blend : 0;
    bool hasReturned = false;
    // By index: showing an object runs hooks, which may start another clip.
    for (size_t i = 0; i < _moving.size(); ++i) {
        const Moving moving = _moving[i];
        Binding& binding = _bindings[moving.binding];
        float value = moving.track ? moving.track->Value.Evaluate(time) : binding.rest;
        if (earlier > 0 && binding.blends) value += (moving.from - value) * earlier;
        // Without a track and with the blend over, this write puts the rest value back. The entry
        // is dropped below, and other code can set the value from then on.
        hasReturned |= !moving.track && earlier == 0;
        Write(binding, moving.track, value);
    }
    WriteBones();
    if (hasReturned) std::erase_if(_moving, [](const Moving& moving) { return !moving.track; });
}

// Without tracks or a blend, Show writes the rest values and empties _moving. The bindings and
// bones must last until then, since _moving refers to them by index.
void Pose::Release() {
    for (Moving& moving : _moving) moving.track = nullptr;
    _blendLeft = 0;
    Show(0, 0);
    _bindings.clear();
    _bones.clear();
}

bool Pose::CanAnimate(Node& root, const AnimationData::Target& target) {
    return Pose().Bind(root, target).channel != Channel::None;
}

Pose::Binding Pose::Bind(Node& root, const AnimationData::Target& target) {
    Binding binding;
    binding.object = target.Object.empty() ? &root : FindPart(root, target.Object);
    binding.owner = binding.object;
    const bool isNumber = target.Kind == AnimationData::ValueKind::Number;
    if (!binding.object) return binding;
    // The short names come first: a number target called X moves the object, and a component's own
    // field X has to be named with its component, as Kind.X.
    const bool isOfObject = isNumber && (BindBone(binding, *binding.object, target.Set) ||
                                         BindProperty(binding, *binding.object, target.Set));
    if (!isOfObject) BindField(binding, *binding.object, target);
    binding.value = binding.rest;
    return binding;
}

bool Pose::BindBone(Binding& binding, Node& object, std::string_view name) {
    static constexpr std::pair<std::string_view, Channel> channels[] = {
        {"X", Channel::X},         {"Y", Channel::Y},           {"Turn", Channel::Turn},    {"Size", Channel::Size},
        {"Width", Channel::Width}, {"Height", Channel::Height}, {"Squash", Channel::Squash}};
    const auto found = std::ranges::find(channels, name, &std::pair<std::string_view, Channel>::first);
    if (found == std::end(channels)) return false;
    binding.channel = found->second;
    // Relies on the order of Channel: from Size on the values are factors, at rest at 1; X, Y and
    // Turn are offsets, at rest at 0.
    binding.rest = binding.channel >= Channel::Size ? 1 : 0;
    // Tracks for the same object share a Bone, so that their movements combine. If none is found,
    // the index equals the size, which is where the new one goes.
    binding.bone = size_t(std::ranges::find(_bones, Ref<Node>(object), &Bone::object) - _bones.begin());
    if (binding.bone == _bones.size())
        _bones.push_back({object, object.LocalPosition(), object.LocalScale(), object.LocalRotation()});
    return true;
}

bool Pose::BindProperty(Binding& binding, Node& object, std::string_view name) {
    const size_t dot = name.find('.');
    for (const Property* property :
         {&NodeProperties::LocalPosition, &NodeProperties::Angles, &NodeProperties::Scale, &shown})
        if (property->Name == name.substr(0, dot)) binding.property = property;
    if (!binding.property) return false;
    // For Name.y the dot is at 4 and the size is 6, so the last letter is looked up: axis 1, mask
    // 2. Without an axis, mask 7 selects the first three values, and the rest value is the first
    // one.
    const size_t axis = dot + 2 == name.size() ? std::string_view("xyz").find(name.back()) : std::string_view::npos;
    const bool hasAxis = axis != std::string_view::npos;
    float values[4];
    binding.property->Read(&object, values);
    binding.channel = Channel::Property;
    binding.blends = binding.property != &shown;
    binding.axes = hasAxis ? uint8_t(1 << axis) : 7;
    binding.rest = values[hasAxis ? axis : 0];
    return true;
}

void Pose::BindField(Binding& binding, const Node& object, const AnimationData::Target& target) {
    const std::string_view set = target.Set;
    const size_t dot = set.find('.');
    const std::string_view kind = dot == std::string_view::npos ? "" : set.substr(0, dot);
    object.ForEach<Component>([&](Component& component) {
        // The first component with a field of that name and the right type wins. Without a dot in
        // the name, components of all kinds are considered.
        if (binding.field || (!kind.empty() && component.Kind().Name != kind)) return;
        const AuthoredFields* fields = component.Kind().Fields();
        const AuthoredField* found = fields ? fields->Find(set.substr(dot + 1)) : nullptr;
        if (!found || *found->Type != TypeOf(target.Kind)) return;
        // From here on the component, not its object, decides whether the raw field pointer may be
        // written, since it can end earlier.
        binding.owner = binding.component = &component;
        binding.field = found->In(dynamic_cast<void*>(&component));
    });
    if (!binding.field) return;
    binding.blends = target.Kind == AnimationData::ValueKind::Number;
    switch (target.Kind) {
        case AnimationData::ValueKind::Number:
            binding.channel = Channel::Number;
            binding.rest = *static_cast<float*>(binding.field);
            break;
        case AnimationData::ValueKind::Color:
            binding.channel = Channel::Color;
            binding.restColor = *static_cast<Color*>(binding.field);
            break;
        case AnimationData::ValueKind::Sprite:
            binding.channel = Channel::Sprite;
            binding.restSprite = *static_cast<SpritePtr*>(binding.field);
            break;
    }
}

// A pool ends the references to the root and its components between two uses, though they live on.
void Pose::RenewReferences(Node& root) {
    for (Binding& binding : _bindings) {
        if (binding.object != &root) continue;
        if (!binding.component) binding.owner = &root;
        root.ForEach<Component>([&](Component& component) {
            if (&component == binding.component) binding.owner = &component;
        });
        // Other channels leave bone at 0, which would renew the first bone by mistake.
        if (binding.channel >= Channel::X && binding.channel <= Channel::Squash) _bones[binding.bone].object = root;
    }
}

void Pose::Write(Binding& binding, const AnimationData::Track* track, float value) {
    binding.value = value;
    if (!binding.owner) return;
    const auto scale = [&](float x, float y) {
        Bone& bone = _bones[binding.bone];
        bone.factor = {bone.factor.x * x, bone.factor.y * y};
        bone.scales = true;
    };
    switch (binding.channel) {
        case Channel::None:
            break;
        case Channel::X:
        case Channel::Y: {
            Bone& bone = _bones[binding.bone];
            (binding.channel == Channel::X ? bone.offset.x : bone.offset.y) = value;
            bone.moves = true;
            break;
        }
        case Channel::Turn:
            _bones[binding.bone].turn = value;
            _bones[binding.bone].turns = true;
            break;
        case Channel::Size:
            return scale(value, value);
        case Channel::Width:
            return scale(value, 1);
        case Channel::Height:
            return scale(1, value);
        case Channel::Squash:
            // Keeps the area: at 0.5 the object is half as high and twice as wide. The limit of
            // 0.05 stops the widening at 20 times.
            return scale(1 / std::max(value, 0.05f), value);
        case Channel::Property: {
            const float values[4] = {value, value, value, value};
            return binding.property->WriteSome(binding.object, values, binding.axes);
        }
        case Channel::Number:
            *static_cast<float*>(binding.field) = value;
            break;
        // The value is a position along the track's colours, which multiply the rest colour, so a
        // tint from before still shows.
        case Channel::Color:
            *static_cast<Color*>(binding.field) =
                track ? Multiply(binding.restColor, MixAlong(track->Colors, value)) : binding.restColor;
            break;
        // The value is cut to a whole index: 1.9 picks sprite 1.
        case Channel::Sprite:
            *static_cast<SpritePtr*>(binding.field) = track ? track->Sprites[size_t(value)] : binding.restSprite;
            break;
    }
}

void Pose::WriteBones() {
    for (Bone& bone : _bones) {
        if (!(bone.moves || bone.turns || bone.scales)) continue;
        if (Node* object = bone.object.Get()) {
            // Starts from the rest transform and not the present one, or the changes would add up
            // from frame to frame.
            const Vector3 position = bone.restPosition, scale = bone.restScale;
            if (bone.moves)
                object->SetLocalPosition({position.x + bone.offset.x, position.y + bone.offset.y, position.z});
            if (bone.turns) object->SetLocalRotation(bone.restRotation * Rotation::AboutZ(bone.turn));
            if (bone.scales) object->SetLocalScale({scale.x * bone.factor.x, scale.y * bone.factor.y, scale.z});
        }
        // The factors have to return to 1, since Write multiplies into them.
        bone.offset = {};
        bone.factor = {1, 1};
        bone.moves = bone.turns = bone.scales = false;
    }
}

}   // namespace engine
