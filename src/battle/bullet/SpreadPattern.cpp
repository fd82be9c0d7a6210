#include "battle/bullet/SpreadPattern.h"

#include "battle/bullet/FireBase.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;
using engine::Rotation;

namespace {

constexpr PatternSelect Stack = PatternSelect::Stack, Radial = PatternSelect::Radial;

// In the order of PresetName, and of the fields of PatternLayout.
constexpr PatternLayout presets[] = {
    {1, 0, 0, 0, false, 0, 0, 0, Radial, 0, 0},          {6, 64, 98, 3.5f, true, 0, -0.55f, 1.25f, Stack, 6, 0},
    {3, 13, -31, 1, true, 0, 0, 0, Radial, 6, 0},        {1, 0, 0, 0, true, 0, 0, 0, Radial, 0, 90},
    {9, 40, 0, 3.2f, false, 0, 0, 0, Radial, 6, 0},      {9, 128, 0, 3.2f, false, 0, 0, 0, Radial, 6, 0},
    {5, 0, 0, 2.6f, true, 0, 0.7f, -1, Stack, 6, 0},     {3, 0, -170, 2.6f, true, 0, 1.6f, -1, Stack, 6, 0},
    {3, 0, -54, 3.2f, false, -90, 1.3f, 0, Stack, 0, 0}, {15, 203, -40, 4.4f, false, 0, 0.3f, 0, Stack, 4, 0},
    {10, 140, -100, 5, false, 0, 0, 0, Radial, 4, 0},    {11, 6, 1, 40, true, 0, -0.5f, 0, Stack, -4, -90},
    {10, 0, 0, 0, true, 0, 1, 0, Stack, 0, 0},
};

void Place(Node* emitter, engine::Vector2 position, float angle) {
    if (!emitter) return;
    emitter->SetLocalPosition(position.WithZ());
    emitter->SetLocalRotation(Rotation::AboutZ(angle));
    emitter->SetLocalScale(1);
}

}   // namespace

void SpreadPattern::OnCreated() {
    BasePattern::OnCreated();
    // The first volley may come before the end of the frame.
    if (!FreezeEdits && Preset == PresetName::none && size_t(EmitterAmount) == Emitters.size()) LayOut();
}

void SpreadPattern::OnLate() {
    if (!FreezeEdits) {
        ApplyPreset();
        setEmitters();
        ApplySpriteSettings();
        if (!_isLaidOut || _shown != *this) LayOut();
    }
    CommandChildren();
}

void SpreadPattern::ApplyPreset() {
    const auto index = size_t(std::exchange(Preset, PresetName::none)) - 1;
    if (index >= std::size(presets)) return;
    const float pointScale = PointScale;
    static_cast<PatternLayout&>(*this) = presets[index];
    PointScale = pointScale;
}

void SpreadPattern::LayOut() {
    if (patternSelect == Stack)
        LayOutStack();
    else
        LayOutFan();
    LayOutPoints();
    Object().SetLocalPosition({AutoCompRadius ? -SpreadRadius : 0, 0, 0});
    _shown = *this;
    _isLaidOut = true;
}

void SpreadPattern::LayOutStack() {
    const int count = int(Emitters.size());
    const float middleY = autoCenter ? SpreadYAxis * float(count - 1) / 2 : 0;
    for (int index = 0; index < count; ++index) {
        // Of an even number, the two in the middle both point straight ahead.
        const auto step = float(index - (index < count / 2 ? (count - 1) / 2 : count / 2));
        Place(Emitters[size_t(index)].Get(), {SpreadXAxis * std::abs(step), SpreadYAxis * float(index) - middleY},
              step * SpreadDegrees);
    }
    Object().SetLocalRotation(Rotation::AboutZ(CenterRotation));
}

void SpreadPattern::LayOutFan() {
    for (size_t index = 0; index < Emitters.size(); ++index)
        Place(Emitters[index].Get(), {SpreadXAxis, SpreadYAxis}, float(index + 1) * SpreadDegrees);
    if (autoCenter) CenterRotation = 360 - SpreadDegrees * (float(Emitters.size()) * 0.5f + 0.5f) + 0.001f;
    Object().SetLocalRotation(Rotation::AboutZ(autoCenter ? CenterRotation : CenterRotation + 0.001f));
}

void SpreadPattern::LayOutPoints() {
    const size_t count = Emitters.size();
    for (size_t index = 0; index < count; ++index) {
        if (!Emitters[index]) continue;
        const FireBase* script = index < FireScripts.size() ? FireScripts[index].Get() : nullptr;
        float pitch = Pitch + (script ? script->LocalPitch : 0);
        if (!UniDirectionPitch && count > 1 && index >= count / 2) pitch = 2 * index + 1 == count ? 0 : -pitch;
        for (Node& point : Emitters[index]->Children()) {
            point.SetLocalPosition({SpreadRadius, 0, 0});
            point.SetLocalScale({PointScale, PointScale, 1});
            point.SetLocalRotation(Rotation::AboutZ(pitch));
        }
    }
}

void FullPresetSwitcher::OnFirst() {
    if (AutoSwitchOnStart) SwitchTo(0, true);
    _delayTimer.ForceFlag(float(DelayFrames));
}

void FullPresetSwitcher::OnFrame() {
    const std::optional<engine::Key> key = engine::FindKey(buttonSwitch);
    if ((triggerSwitch || (key && engine::Input::WentDown(*key))) && _delayTimer.Flag) {
        SwitchTo(size_t(index + 1) < presetPrefabs.size() ? index + 1 : 0, false);
        triggerSwitch = false;
        _delayTimer.Reset();
    }
    if (_delayTimer.RunOnce(float(DelayFrames)) && _newPreset) std::exchange(_newPreset, nullptr)->SetShown(true);
}

void FullPresetSwitcher::SwitchTo(int presetIndex, bool isShown) {
    for (Node& child : Object().Children())
        if (child.Name() == "Origin" || child.Name() == "Origin(Clone)") engine::Scene::Destroy(&child);
    index = presetIndex;
    if (size_t(index) >= presetPrefabs.size() || !presetPrefabs[size_t(index)]) return;
    _newPreset = engine::Scene::Copy(*presetPrefabs[size_t(index)], &Object());
    SetTurn(*_newPreset, TurnOf(Object()));
    _newPreset->SetLocalScale(1);
    _newPreset->SetShown(isShown);
}

}   // namespace game::battle
