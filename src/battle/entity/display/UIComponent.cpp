#include "battle/entity/display/UIComponent.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"

#include <algorithm>

namespace game::battle {

namespace {

constexpr engine::Color opponentLife{255, 0, 0, 255}, playerLife{0, 255, 0, 255};

float Fraction(float value, float max) { return max > 0 ? std::clamp(value / max, 0.f, 1.f) : 0; }

}   // namespace

void UIComponent::Bar::Find(const engine::Node& model, std::string_view name) {
    Object = model.Child(name);
    if (Object) Frame = Object->Get<engine::SpriteRenderer>();
    if (const engine::Node* fill = Object ? Object->Child("ValueSprite") : nullptr)
        Value = fill->Get<engine::SpriteRenderer>();
    if (Value) _fullWidth = Value->Size().x;
}

void UIComponent::Bar::SetShown(bool isShown) const {
    if (Object && Object->Shown() != isShown) Object->SetShown(isShown);
}

void UIComponent::Bar::SetFill(float value, float max) const {
    if (Value) Value->SetSize({Fraction(value, max) * _fullWidth, Value->Size().y});
}

void UIComponent::Bar::SetAlpha(float alpha) const {
    if (Frame) Frame->Alpha = alpha;
    if (Value) Value->Alpha = alpha;
}

void UIComponent::OnInit() {
    const auto listen = [this](AttrType type, auto handler) {
        _subscriptions.push_back(ZaveDedi::StrEventMgr().Add(AttributeComponent::ChangeEvent(Entity->InsID, type),
                                                             [handler](const engine::Args&) { handler(); }));
    };
    listen(AttrType::ShieldHP, [this] { OnShieldHPAttributeChange(); });
    listen(AttrType::Energy, [this] { OnEnergyAttributeChange(); });
    listen(AttrType::HP, [this] { UpdateBloodBarValue(); });
    listen(AttrType::MaxHP, [this] { UpdateBloodBarValue(); });

    const engine::Node& model = *Entity->EntityObj;
    _bloodBar.Find(model, "BloodBar");
    _shieldBar.Find(model, "ShieldBar");
    _energyBar.Find(model, "EnergyBar");
    _parrotEnergyBar.Find(model, "ParrotEnergyBar");
    _bubble = model.Child("Bubble");
    ResetBars();
}

void UIComponent::ResetBars() {
    MaxShield = MaxEnergy = 0;
    _bloodBar.SetShown(Entity->Type != EntityType::HERO);
    _shieldBar.SetShown(false);
    _energyBar.SetShown(false);
    UpdateParrotEnergy(0);
}

float UIComponent::UpdateBloodBarValue() {
    if (!Entity->IsMonster()) return 1;
    if (_bloodBar.Value && Entity->Camp != ECamp::None)
        _bloodBar.Value->Tint = Entity->Camp == ECamp::Player ? playerLife : opponentLife;
    const int hp = Entity->GetAttValue(AttrType::HP), maxHP = Entity->GetAttValue(AttrType::MaxHP);
    UpdateBloodBarValue(hp, maxHP);
    // The full bars of a crowded path would hide the ones that matter.
    _bloodBar.SetAlpha(hp < maxHP ? 1 : 0.45f);
    return Fraction(float(hp), float(maxHP));
}

void UIComponent::UpdateBloodBarValue(int currValue, int maxValue) {
    _bloodBar.SetFill(float(currValue), float(maxValue));
}

void UIComponent::OnShieldHPAttributeChange() {
    MaxShield = std::max(MaxShield, float(Entity->GetAttValue(AttrType::ShieldHP)));
    UpdateShieldBarValue();
}

void UIComponent::UpdateShieldBarValue() {
    const int shield = Entity->GetAttValue(AttrType::ShieldHP);
    _shieldBar.SetShown(shield != 0 && MaxShield != 0);
    _shieldBar.SetFill(float(shield), MaxShield);
}

void UIComponent::OnEnergyAttributeChange() {
    const int energy = Entity->GetAttValue(AttrType::Energy);
    if (const int maximum = Entity->GetAttValue(AttrType::MaxEnergy); maximum >= 1) {
        MaxEnergy = float(maximum);
        Entity->SkillComponent->Enabled = energy > 0;
    }
    MaxEnergy = std::max(MaxEnergy, float(energy));
    _energyBar.SetShown(MaxEnergy != 0);
    _energyBar.SetFill(float(energy), MaxEnergy);
}

void UIComponent::UpdateParrotEnergy(float progress) { _parrotEnergyBar.SetFill(progress, 1); }

void UIComponent::SetBubbleActive(bool isActive) {
    if (_bubble) _bubble->SetShown(isActive);
}

void UIComponent::MirrorBars() {
    for (const Bar* bar : {&_bloodBar, &_shieldBar, &_energyBar, &_parrotEnergyBar}) {
        engine::Node* object = bar->Object.Get();
        if (!object) continue;
        const engine::Vector3 position = object->LocalPosition(), scale = object->LocalScale();
        object->SetLocalPosition({-position.x, position.y, position.z});
        object->SetLocalAngles(-object->LocalAngles());
        object->SetLocalScale({-scale.x, scale.y, scale.z});
    }
}

void UIComponent::HideBars() {
    for (const Bar* bar : {&_bloodBar, &_shieldBar, &_energyBar}) bar->SetShown(false);
}

}   // namespace game::battle
