#pragma once

#include "battle/bullet/BulletTools.h"
#include "battle/entity/EntityList.h"
#include "engine/scene/Template.h"

#include <optional>
#include <string>
#include <vector>

namespace game::battle {

class AutomateBase;
class FireBase;

ENUM(AutoSetOrigin, Manual, Tip, Center)
ENUM(PatternSelect, Stack, Radial)
ENUM(CommandType, Manual, ManualAutoHold, Automatic, AutomaticAutoHold)
ENUM(PointDisplayType, Always, Never, EditorOnly)
ENUM(EmitterType, Bullet, Expanding)
ENUM(SortLayerName, PlayerBullet, EnemyBullet, ND_SelfColliding, ND_UserBullet1, ND_UserBullet2, ND_UserBullet3,
     ND_UserBullet4, ND_UserBullet5, ND_UserBullet6, ND_UserBullet7, ND_UserBullet8, Player, Enemy)
ENUM(PresetName, none, reset, reAngle, threeWay, verticalize, hellRadial, tripleTriple, vFormation, frontNBack,
     multiBomber, randomSpread, pentaWall, wideRadius, convergingAttack)

// The settings that place a pattern's emitters. Presets and automators write them.
struct PatternLayout {
    int EmitterAmount = 0;
    float SpreadDegrees = 0;   // from one emitter to the next
    float Pitch = 0;           // of each point; mirrored in the second half
    float SpreadRadius = 0;    // of each point from its emitter
    bool AutoCompRadius = false;
    float CenterRotation = 0;
    float SpreadYAxis = 0, SpreadXAxis = 0;
    PatternSelect patternSelect = PatternSelect::Radial;
    float ExitPointOffset = 1;   // where shots start, in the point's units
    float ParentRotation = 0;
    bool UniDirectionPitch = false;
    bool autoCenter = true;
    float PointScale = 0.2f;

    bool operator==(const PatternLayout&) const = default;
};

// Keeps a set of emitters and runs volleys with them. Each child is an emitter, and an emitter's first child is its
// point, which carries the fire script.
class BasePattern : public engine::Component, public PatternLayout {
public:
    static constexpr int PhysicsStepMs = 20;
    static constexpr int FirstSortOrder = 9999;

    // Switches the fire scripts on one after the other, each with the next target, and all of them off again after
    // ShootDuation. Volleys may overlap. With `isOnePerTarget`, scripts for which no target is left stay off.
    void DoFire(EntityList targets, std::optional<engine::Vector3> anchorPosition, bool isOnePerTarget = false);
    void StopFiring();   // also ends the running volleys
    // Clears TriggerAutoFire, also while it still waits for TriggerDelay. Returns whether it was set.
    bool CancelAutoFire();

    void OnCreated() override;
    void OnFirst() override;

    bool Master = false;          // commands the patterns below it
    bool FreezeEdits = false;     // leaves the emitters as they are
    bool IsLaserBullet = false;   // the volley waits with the LaserSkill token
    AutoSetOrigin origin = AutoSetOrigin::Manual;
    int PenetrasionCount = 1;     // hits of a shot in the mode MaxCount
    int ShootDuation = 0;         // milliseconds
    int NextBulletInterval = 0;   // milliseconds before each fire script
    CommandType FireCommand = CommandType::Manual;
    std::string CommandKey = "Space";
    float AutoHoldDuration = 45;   // ticks
    bool TriggerAutoFire = false;
    int TriggerDelay = 10;           // ticks
    bool RotationFreeze = true;      // a volley turns it by RotationList instead of toward the anchor
    std::vector<int> RotationList;   // one angle, or those for an anchor on the right and on the left
    EmitterType DefaultEmitter = EmitterType::Bullet;
    SortLayerName sortLayer = SortLayerName::PlayerBullet;
    PointDisplayType pointDisplay = PointDisplayType::Always;
    bool AutoRadiusToSprite = false;

    std::vector<engine::Ref<engine::Node>> Emitters, EmittersCached;
    std::vector<engine::Ref<FireBase>> FireScripts;

    // Nothing in the game calls these yet.

    // Turns the grandparent by ParentRotation, unless that is a fire point.
    void ApplyParentRotation();
    // For tools.
    void clearEmitterCache();
    void cloneFirstEmitter();
    void ResetEmitters();
    AutomateBase* addAutomator(std::string_view type);   // "Linear" or "Stepped"; returns null for any other

protected:
    void setEmitters();
    void ApplySpriteSettings();   // origin, sortLayer and AutoRadiusToSprite
    void CommandChildren();

    bool _isLaidOut = false;

private:
    engine::Task<> Volley(EntityList targets, bool isOnePerTarget);
    void TurnToward(engine::Vector3 anchor);
    bool AddEmitter();
    engine::Node* Grandparent() const;

    std::vector<engine::Ref<BasePattern>> _childControllers;
    engine::Rotation _initRotation;
    AutoSetOrigin _prevOrigin = AutoSetOrigin::Manual;
    SortLayerName _prevLayer = SortLayerName::PlayerBullet;
    bool _isTriggerDelayed = false;
};

// Lays its emitters out side by side (Stack) or in a fan (Radial), at the end of each frame in which something has
// changed.
class SpreadPattern : public BasePattern {
public:
    static constexpr int Order = 1;

    void OnCreated() override;
    void OnLate() override;

    PresetName Preset = PresetName::none;   // is applied once

private:
    void ApplyPreset();
    void LayOut();
    void LayOutStack();
    void LayOutFan();
    void LayOutPoints();

    PatternLayout _shown;
};
AUTHORED(SpreadPattern, EmitterAmount, SpreadDegrees, Pitch, SpreadRadius, AutoCompRadius, CenterRotation, SpreadYAxis,
         SpreadXAxis, patternSelect, ExitPointOffset, ParentRotation, UniDirectionPitch, autoCenter, PointScale, Master,
         FreezeEdits, IsLaserBullet, origin, PenetrasionCount, ShootDuation, NextBulletInterval, FireCommand,
         CommandKey, AutoHoldDuration, TriggerAutoFire, TriggerDelay, RotationFreeze, RotationList, DefaultEmitter,
         sortLayer, pointDisplay, AutoRadiusToSprite, Preset)

// Swaps the pattern below it for the next of its templates, whose roots are named "Origin".
class FullPresetSwitcher : public engine::Component {
public:
    void OnFirst() override;
    void OnFrame() override;

    std::string buttonSwitch;   // a key's name
    bool triggerSwitch = false;
    std::vector<engine::TemplatePtr> presetPrefabs;
    int index = 0;
    int DelayFrames = 0;   // before the new pattern is shown
    bool AutoSwitchOnStart = false;

private:
    void SwitchTo(int presetIndex, bool isShown);

    Timer _delayTimer;
    engine::Ref<engine::Node> _newPreset;
};
AUTHORED(FullPresetSwitcher, buttonSwitch, triggerSwitch, presetPrefabs, index, DelayFrames, AutoSwitchOnStart)

}   // namespace game::battle
