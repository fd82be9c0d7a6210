#pragma once

#include "engine/core/Callback.h"
#include "engine/render/Renderer.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A skin's changes to one part of a model.
struct SkinPart {
    std::optional<SpritePtr> Sprite;
    std::optional<Color> Tint;
    std::optional<bool> Shown;
    std::optional<Vector3> Scale;
};
AUTHORED(SkinPart, Sprite, Tint, Shown, Scale)

using Skin = std::map<std::string, SkinPart, std::less<>>;   // by the part's name
using SkinsPtr = std::shared_ptr<const std::map<std::string, Skin, std::less<>>>;

void ReadContent(ContentReader& reader, const Json& json, SkinsPtr& value);   // adds to the skins that are there

// A model's body: the sprites below the child "Rig", moved by the Animator on the same object. It is also the model's
// mesh renderer: its sorting layer, alpha and material (hit flash, dissolve) act on the whole body, and disabling it
// hides the body. Without a child "Rig", everything below its object is the body and it can't be mirrored.
class Skeleton : public Renderer {
public:
    Skeleton();
    ~Skeleton() override;

    std::string InitialSkin;   // applied at creation and by Initialize
    SkinsPtr Skins;
    float Alpha = 1;
    Color Tint = White;

    // Returns the length of an animation in seconds, or nullopt if there is none of that name.
    std::optional<float> Duration(std::string_view animation) const;

    // Plays an animation from its start, bypassing the state machine. Returns false if there is none of that name.
    // `onComplete` runs at the end of each pass, until another animation is played or the object is hidden.
    bool Play(std::string_view animation, bool loop, Callback<void()> onComplete = {});

    // Applies InitialSkin and returns to the first frame: that of the animation last played, or of the first state.
    void Initialize();
    void SetSkin(std::string_view name);   // sets InitialSkin and initialises; an unknown name selects the default look

    // Negative mirrors the body, but not the bars and shadows beside it.
    float ScaleX() const { return _scaleX; }
    void SetScaleX(float scale);

    // A bone is any object of the body, found by name. Null or nullopt if there is none.
    Node* FindBone(std::string_view name) const;
    std::optional<Vector3> BonePosition(std::string_view name) const;   // relative to the skeleton's object
    std::optional<Vector3> BoneWorldPosition(std::string_view name) const;

    void OnCreated() override;

    const Node* Parts() const override;
    engine::Bounds Bounds() const override;
    void Draw(Canvas& canvas) const override;

private:
    void ApplySkin();

    Ref<Node> _rig;
    float _rigWidth = 1;   // its x scale in the template
    float _scaleX = 1;
    Skin _defaultLook;   // of the parts that the current skin has changed
};
AUTHORED(Skeleton, InitialSkin, Skins, Layer, SortingOrder, Alpha, Tint)

}   // namespace engine
