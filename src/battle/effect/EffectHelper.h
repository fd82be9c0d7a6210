#pragma once

#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string_view>

namespace game::battle {

// Makes an effect object follow a target, and parks it off screen when it has none.
class EffectFllowHelper : public engine::Component {
public:
    void SetParent(engine::Node* parent);
    void SetFllow(engine::Node* target);
    bool IsFollowing(const engine::Node& target) const { return _fllowTarget.Get() == &target; }
    void DoRelease();
    void Replay();

    void OnFrame() override;

private:
    engine::Ref<engine::Node> _fllowTarget;
};

// Shows an entity's lasting effects that are not pooled: the aim marker, and a monster's two shields. It sits on the
// entity's scene object.
class EffectHelper : public engine::Component {
public:
    // Both default to the entity's own object.
    engine::Ref<engine::Node> EffectParent;     // the aim marker follows it
    engine::Ref<engine::Node> GOShieldParent;   // the shields hang below it

    // All entities share one marker: showing it takes it from whoever had it.
    void ShowAimEffect(bool isShow);
    void ShowShieldEffect(bool isShow, float scale);      // while hits are blocked
    void ShowShieldNumEffect(bool isShow, float scale);   // while there are shield hit points
    void OnRelease();                                     // gives the aim marker back, unless another has it by now

private:
    engine::Node& AimPoint() { return EffectParent ? *EffectParent : Object(); }
    void ShowShield(engine::Ref<EffectFllowHelper>& shield, std::string_view name, bool isShow, float scale);

    engine::Ref<EffectFllowHelper> _aimEffect, _shieldEffect, _shieldNumEffect;
};
AUTHORED(EffectHelper, EffectParent, GOShieldParent)

}   // namespace game::battle
