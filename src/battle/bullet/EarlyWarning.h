#pragma once

#include "battle/skill/Shooter.h"
#include "engine/scene/Authored.h"

#include <string_view>

namespace engine {
class SpriteRenderer;
}

namespace game::battle {

ENUM(EarlyWarningType, Rectange, Sprint, Circle, Ellipse, TrackLaser, StaticLaser)
ENUM(EWarningPos, Caster, Target)

// A marker follows its anchor for this many seconds, and then stays.
constexpr float WarningPlacementTime = 0.05f;
constexpr engine::Vector2 SprintWarningOffset{0, 0.5f};

// A beam of three sprites, of which the middle one is stretched, and an object at its end. Each may be missing.
struct BeamParts {
    BeamParts() = default;
    BeamParts(const engine::Node& root, std::string_view front, std::string_view mid, std::string_view back,
              std::string_view end = {});

    engine::SpriteRenderer *Front = nullptr, *Mid = nullptr, *Back = nullptr;
    engine::Node* End = nullptr;
};
// Turns the root along the segment and stretches the parts to its length, which it returns.
float LayOutBeam(engine::Node& root, const BeamParts& parts, engine::Vector2 from, engine::Vector2 to);

// Sets the speed of the particles below the marker so that they last this long.
void FitParticles(engine::Node& marker, float seconds);
// Returns the factor that gives the object's sprite this width in the world; 1 if either width is 0.
float FactorToWidth(const engine::Node& marker, float width);

// The marker of one skill, shown while the skill charges. Its size comes from the column WarningRadius.
class EarlyWarning : public SkillWarning {
public:
    void Show(BaseSkill& skill) override;
    void Hide() override;

    void OnCreated() override;
    void OnFrame() override;
    void OnLate() override;

    EarlyWarningType WarningType = EarlyWarningType::Rectange;
    EWarningPos EarlyWarningPos = EWarningPos::Target;

    // Nothing in the game calls this yet.
    bool IsShowed() const { return _isShowed; }

private:
    void Resize();
    void Place();
    void AimBeam();

    engine::Ref<BaseSkill> _skill;
    BeamParts _beam;
    engine::Vector3 _initScale;
    float _duration = 0;
    bool _isShowed = false;
};
AUTHORED(EarlyWarning, WarningType, EarlyWarningPos)

}   // namespace game::battle
