#pragma once

#include "battle/effect/DamageTxtType.h"
#include "battle/effect/TweenGroup.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "framework/pool/NodePool.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class TextMesh;
}

namespace game::battle {

class TipsDocker;

// One floating label of a `TipsDocker`. It animates the text at or below its object.
class TextMeshLabel : public engine::Component {
public:
    // Used for the components that a channel doesn't animate.
    engine::Vector3 DefaultPosition, DefaultRotation, DefaultScale{1, 1, 1};
    float Scale = 1;
    bool UpdateSortingOrder = false;   // younger labels lie in front
    float FontScale = 1;

    void Initial(const TipsDocker& docker, std::string_view text, engine::Vector3 position, engine::Color color);
    // Returns false once the animation has shown its last keyframe.
    bool UpdateLabel(const TipsDocker& docker, float dt);

    void OnCreated() override;

private:
    void UpdateValues(const TipsDocker& docker, float progress);

    engine::TextMesh* _text = nullptr;
    engine::Color _defaultColor = engine::White;
    float _timer = 0;
};
AUTHORED(TextMeshLabel, DefaultPosition, DefaultRotation, DefaultScale, Scale, UpdateSortingOrder)

// How the labels advance: not at all, by game time, or by one physics step a frame.
ENUM(EUpdateType, None, Scale, Fixed)

// Shows the plain damage and healing numbers: pooled labels that all play one keyframe animation. A channel without
// keyframes is off. Easing kinds are the numbers of `engine::EaseType`.
class TipsDocker : public engine::Component {
public:
    engine::Ref<engine::Node> TipsTemplate;    // has a `TextMeshLabel`
    engine::Ref<engine::Node> TipsContainer;   // defaults to its own object
    EUpdateType UpdateType = EUpdateType::Scale;
    bool FaceToCamera = false;

    std::vector<float> Times;   // seconds, ascending
    std::vector<engine::Vector3> Positions, Scales, Rotations;
    std::vector<float> Alphas;
    std::vector<engine::Color> Colors;
    std::vector<int> DefaultEaseTypes, PositionEaseTypes, ScaleEaseTypes, RotationEaseTypes, AlphaEaseTypes,
        ColorEaseTypes;
    int PositionRanks = RankAll, ScaleRanks = RankAll, ColorRanks = RankAll;

    // With a negative `fontScale` the label keeps the one it has.
    void ShowTips(engine::Vector3 position, std::string_view text, bool isPlayer, DamageTxtType type, float fontScale);

    void OnCreated() override;
    void OnFrame() override;

    // Nothing in the game calls these yet.

    // Pooled objects with a bare sprite renderer, for labels that are made of pictures.
    engine::Node& AllocateChar();
    static bool RecycleChar(engine::Node& object) { return NodePool::Release(object); }
    void Clear();   // destroys the recycled ones

private:
    friend class TextMeshLabel;

    std::optional<TweenGroup> _tweenPos, _tweenScale, _tweenColor, _tweenAlpha, _tweenRotation;
    float _duration = 0;
    std::optional<NodePool> _pool, _charPool;
    std::vector<engine::Ref<TextMeshLabel>> _labels;
};
AUTHORED(TipsDocker, TipsTemplate, TipsContainer, UpdateType, FaceToCamera, Times, Positions, Scales, Rotations, Alphas,
         Colors, DefaultEaseTypes, PositionEaseTypes, ScaleEaseTypes, RotationEaseTypes, AlphaEaseTypes, ColorEaseTypes,
         PositionRanks, ScaleRanks, ColorRanks)

}   // namespace game::battle
