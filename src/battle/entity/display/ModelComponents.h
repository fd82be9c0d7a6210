#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/BaseComponent.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {
class FeedbackPlayer;
class Skeleton;
class SpriteRenderer;
}   // namespace engine

// Small components that act on parts of a model.
namespace game::battle {

// Plays the red flash of a map entity: the first feedback sequence of its model.
class FeedbackPlayComponent final : public BaseComponent {
public:
    void OnInit() override;

    engine::Ref<engine::FeedbackPlayer> TurnRed;

    // Nothing in the game calls this yet.
    void PlayTurnRed();
};

// Finds the sprite of an entity whose model is a single child "Sprite".
class SpriteComponent final : public BaseComponent {
public:
    void OnInit() override;

    engine::Ref<engine::SpriteRenderer> SpriteRender;
};

// Fades a skeleton and the sprites beside it in, half a second after SetWaitTime has triggered it.
class SkeletonAlphaComponent : public engine::Component {
public:
    void SetSpriteAlpha(float alpha);

    void OnCreated() override;
    void OnFirst() override { SetSpriteAlpha(CurrAlpha); }
    void OnFrame() override;

    float CurrAlpha = 0;

    // Nothing in the game calls this yet.
    void SetWaitTime(bool isTrigger, float targetAlpha = 1, float valuePerFrame = 0.01f);

private:
    engine::Ref<engine::Skeleton> _skeleton;
    std::vector<engine::Ref<engine::SpriteRenderer>> _sprites;
    float _targetAlpha = 1, _valuePerFrame = 0.01f;
    float _curTime = 0;
    bool _isTrigger = false;
};
AUTHORED(SkeletonAlphaComponent, CurrAlpha)

// Marks whose treasure an object of the map is.
class Treasure : public engine::Component {
public:
    ECamp Camp = ECamp::None;
};
AUTHORED(Treasure, Camp)

}   // namespace game::battle
