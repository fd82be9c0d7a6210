#pragma once

#include "engine/anim/AnimationData.h"
#include "engine/scene/Node.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

struct Property;

// Finds the object at a path below `root`, or else the first of that name at any depth. Hidden objects count.
Node* FindPart(const Node& root, std::string_view name);

// Applies the tracks of an Animator's clips to the scene objects they name, and remembers how those were at rest.
class Pose {
public:
    // Starts a clip. Whatever only the previous clip moved returns to rest, within `blend` seconds.
    void Start(Node& root, const AnimationData& data, const AnimationData::Clip& clip, float blend);
    void Show(float time, float secondsPassed);

    // Returns everything to its rest pose, and drops the bindings, so that the next Start finds the objects anew.
    void Release();

    // Whether the target names something at or below `root`.
    static bool CanAnimate(Node& root, const AnimationData::Target& target);

private:
    enum class Channel : uint8_t { None, X, Y, Turn, Size, Width, Height, Squash, Property, Number, Color, Sprite };

    // An object that relative tracks move.
    struct Bone {
        Ref<Node> object;
        Vector3 restPosition, restScale;
        Rotation restRotation;
        Vector2 offset = {}, factor{1, 1};
        float turn = 0;
        bool moves = false, turns = false, scales = false;   // in the present frame
    };
    // The object and property that one of the animation's targets refers to.
    struct Binding {
        Channel channel = Channel::None;
        bool blends = true;
        uint8_t axes = 0;
        size_t bone = 0;
        Ref<Life> owner;   // the object or component
        Node* object = nullptr;
        Component* component = nullptr;
        void* field = nullptr;
        const engine::Property* property = nullptr;
        float rest = 0, value = 0;
        Color restColor;
        SpritePtr restSprite;
    };
    struct Moving {
        size_t binding;
        const AnimationData::Track* track;   // null: on its way back to rest
        float from;
    };

    Binding Bind(Node& root, const AnimationData::Target& target);
    bool BindBone(Binding& binding, Node& object, std::string_view name);
    static bool BindProperty(Binding& binding, Node& object, std::string_view name);
    static void BindField(Binding& binding, const Node& object, const AnimationData::Target& target);
    void RenewReferences(Node& root);
    void Write(Binding& binding, const AnimationData::Track* track, float value);
    void WriteBones();

    std::vector<Binding> _bindings;   // one for each target of the animation
    std::vector<Bone> _bones;
    std::vector<Moving> _moving;
    float _blend = 0, _blendLeft = 0;
    Ref<Node> _root;
};

}   // namespace engine
