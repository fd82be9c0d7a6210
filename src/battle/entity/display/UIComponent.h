#pragma once

#include "battle/entity/BaseComponent.h"
#include "engine/core/Ref.h"
#include "engine/core/event/Subscription.h"

#include <string_view>
#include <vector>

namespace engine {
class Node;
class SpriteRenderer;
}   // namespace engine

namespace game::battle {

// The bars that float with an entity: life, shield, energy and the parrot's energy. Each is a child of the model with
// a child "ValueSprite", whose width is the fill. A model may lack any of them.
class UIComponent final : public BaseComponent {
public:
    void OnInit() override;
    void OnRelease() override { ResetBars(); }
    void OnDispose() override { _subscriptions.clear(); }

    // Refreshes a monster's life bar and returns its fill. For other entities it returns 1.
    float UpdateBloodBarValue();
    void UpdateBloodBarValue(int currValue, int maxValue);
    void UpdateShieldBarValue();
    void OnEnergyAttributeChange();
    void UpdateParrotEnergy(float progress);
    void SetBubbleActive(bool isActive);
    // Call it each time the entity's object is mirrored, so that the bars stay as they were on the screen.
    void MirrorBars();
    void HideBars();   // until the next life

    float MaxShield = 0;   // the largest shield of this life
    float MaxEnergy = 0;

private:
    class Bar {
    public:
        void Find(const engine::Node& model, std::string_view name);
        void SetShown(bool isShown) const;
        void SetFill(float value, float max) const;
        void SetAlpha(float alpha) const;

        engine::Ref<engine::Node> Object;
        engine::Ref<engine::SpriteRenderer> Frame, Value;

    private:
        float _fullWidth = 0;
    };

    void OnShieldHPAttributeChange();
    void ResetBars();

    Bar _bloodBar, _shieldBar, _energyBar, _parrotEnergyBar;
    engine::Ref<engine::Node> _bubble;
    std::vector<engine::Subscription> _subscriptions;
};

}   // namespace game::battle
